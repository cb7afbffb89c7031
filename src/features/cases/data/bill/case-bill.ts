import { isGivenUp } from '#core/codes/cases.ts';
import { sumOf } from '#core/data/group-by.ts';
import type { Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';
import type { cases } from '#core/db/tables/cases.ts';
import { feesOf } from '#core/money/case-fees.ts';
import { discountOf } from '#core/money/discount.ts';
import { roundToStep } from '#core/money/round-to-step.ts';
import { spreadProportionally } from '#core/money/spread-proportionally.ts';
import { taxOf } from '#core/money/tax.ts';

type Repair = Row<typeof cases>;

/**
 * What a customer pays for one device: its diagnosis fee if it was given up, otherwise the agreed price, or the actual
 * one where `mode` says so. Nothing is due before they have answered.
 */
export function billableAmount(
  device: Pick<Row<typeof caseItems>, 'decision' | 'agreedPrice' | 'diagnosisFee'>,
  actualPrice: number,
  mode: string | null = 'agreed',
): number {
  if (isGivenUp(device.decision)) return device.diagnosisFee;
  if (device.decision !== 'accepted') return 0;
  const agreedPrice = device.agreedPrice ?? actualPrice;
  if (mode === 'actual') return actualPrice;
  if (mode === 'higher') return Math.max(agreedPrice, actualPrice);
  if (mode === 'lower') return Math.min(agreedPrice, actualPrice);
  return agreedPrice;
}

interface BilledDevice {
  readonly amount: number;
  readonly taxRateBp: number;
  readonly isRepaired: boolean;
  /** The tax on a device that was invoiced in an earlier cycle. That invoice does not change any more. */
  readonly invoicedTax?: number | undefined;
}

/** What a repair costs with its fees, discount and tax. */
export function billOf(
  repair: Pick<Repair, 'extraFees' | 'storageFee' | 'discountAmount' | 'discountPercentBp'>,
  devices: readonly BilledDevice[],
  options: { taxEnabled: boolean; pricesIncludeTax: boolean; roundTotalTo: number },
) {
  const fees = feesOf(repair, devices);
  const subtotal = sumOf(devices, ({ amount }) => amount) + fees;
  const discount = discountOf(subtotal, repair);
  const invoiced = devices.filter(({ invoicedTax }) => invoicedTax !== undefined);
  const before = invoiced.length > 0 ? sumOf(invoiced, ({ amount }) => amount) + fees : 0;
  // The discount on devices that were invoiced earlier is part of their invoices. Only the rest is spread here.
  const shares = spreadProportionally(discount - discountOf(before, repair), [
    ...devices.map(({ amount, invoicedTax }) => (invoicedTax === undefined ? amount : 0)),
    before > 0 ? 0 : fees,
  ]);
  const taxes = devices.map(({ amount, taxRateBp, invoicedTax }, index) => {
    if (!options.taxEnabled) return 0;
    return invoicedTax ?? taxOf(amount - shares[index]!, taxRateBp, options.pricesIncludeTax);
  });
  const taxTotal = sumOf(taxes);
  const exact = subtotal - discount + (options.pricesIncludeTax ? 0 : taxTotal);
  const billedTotal = roundToStep(exact, options.roundTotalTo);
  return { taxes, taxTotal, roundingAdjustment: billedTotal - exact, billedTotal };
}
