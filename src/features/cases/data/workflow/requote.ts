/*
 * Takes a repair back to `inspected` with new prices for the chosen devices. Each device gets a
 * new price version and then an open decision; the status is written once, after all of them.
 * Devices that are not listed keep their price and decision.
 */
import type { QuoteReason } from '#core/codes/cases.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { devicePrice } from '#core/money/device-price.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { changeCase } from '../change-case.ts';
import { addPriceVersion, readPricedDevice } from './device-prices.ts';
import { InvalidTransition, writeStatus } from './move-case-status.ts';

interface Requote {
  readonly caseId: string;
  /** The devices that get a new price. */
  readonly prices: readonly { readonly itemId: string; readonly amount: number }[];
  readonly reason: QuoteReason;
  readonly note?: string;
}

/** Offers new prices. The customer has to answer again. */
export function requoteCase(
  tx: SyncTransaction,
  { caseId, prices, reason, ...requote }: Requote,
): Promise<void> {
  return changeCase(tx, caseId, async (repair) => {
    const { status } = repair;
    // Checked before the first write, so a repair in any other status is refused with nothing
    // changed.
    if (status !== 'in_progress' && status !== 'quote_refused') {
      throw new InvalidTransition(status, 'inspected');
    }
    const note = trimToNull(requote.note);
    for (const { itemId, amount } of prices) {
      const priced = await readPricedDevice(tx, repair, itemId);
      // `priced` was read before the update below, so `previousAmount` is still the price from
      // before this offer.
      await addPriceVersion(tx, priced, {
        amount,
        previousAmount: devicePrice(priced.device),
        laborPrice: priced.device.laborPrice,
        reason,
        note,
        status: 'proposed',
      });
      // `proposedPrice` has to match the amount of the version just added, as both describe the
      // same offer.
      await tx.update(caseItems, itemId, { decision: 'pending', decisionAt: null, proposedPrice: amount });
    }
    const told = { reason, ...(note !== null && { note }) };
    await writeStatus(tx, repair, 'inspected', { requote: told });
  });
}
