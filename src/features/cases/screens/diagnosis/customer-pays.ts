import { isGivenUp } from '#core/codes/cases.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';
import { offeredTotal } from '#features/messages/data/index.ts';
import type { BilledCase } from '../../data/bill/case-content.ts';

/** What is about to be offered for a device. */
interface TypedOffer {
  /** The device's id. */
  readonly id: string;
  readonly proposedPrice: TypedNumber;
  readonly notRepairable?: boolean;
}

/**
 * What the customer will pay if they accept the typed prices, as the message with the quote says it. Undefined if there is
 * nothing to accept.
 */
export function customerPays(
  { content, terms }: BilledCase,
  offers: readonly TypedOffer[],
): number | undefined {
  const devices = content.devices.map((device) => {
    const typed = offers.find(({ id }) => id === device.id);
    if (!typed) return device;
    const decision = typed.notRepairable ? ('not_repairable' as const) : ('pending' as const);
    return { ...device, decision, agreedPrice: null, proposedPrice: numberIn(typed.proposedPrice) ?? null };
  });
  const present = devices.filter(({ cycle }) => cycle === content.repair.currentCycle);
  const isHopeless = present.every(({ decision }) => isGivenUp(decision));
  return isHopeless ? undefined : offeredTotal({ ...content, devices }, terms.prices);
}
