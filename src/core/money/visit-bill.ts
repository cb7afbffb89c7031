import { sumOf } from '#core/data/group-by.ts';
import { isJsonObject, readObject } from '#core/data/json.ts';
import type { Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';
import type { customers } from '#core/db/tables/customers.ts';
import type { CaseFeeLine } from './case-fees.ts';
import { type Discount, discountOf } from './discount.ts';
import { roundToStep } from './round-to-step.ts';
import { spreadProportionally } from './spread-proportionally.ts';
import { taxOf } from './tax.ts';

/** What the shop had set for its bills when a visit began. It holds until the visit ends. */
export interface VisitTerms {
  readonly taxEnabled: boolean;
  readonly pricesIncludeTax: boolean;
  /** For devices without a rate of their own, in basis points. */
  readonly defaultTaxRate: number;
  /** The step to which the total is rounded, in centimes. */
  readonly roundTotalTo: number;
}

/** What a visit costs besides the work on its devices. */
export interface Besides extends Discount {
  readonly fees: number;
}

/** What stands between the prices of a visit's devices and its total. */
export interface Extras {
  readonly fees: number;
  readonly discount: number;
  readonly rounding: number;
}

/** A part that a device was billed with, as its invoice names it. */
export interface BilledPart {
  readonly caseItemId: string;
  readonly name: string;
  readonly qty: number;
  readonly amount: number;
}

/** What a numbered invoice says of a device. */
export type InvoicedDevice = Pick<
  Row<typeof caseItems>,
  | 'id'
  | 'serialImei'
  | 'reportedProblem'
  | 'diagnosis'
  | 'proposedRepair'
  | 'laborPrice'
  | 'extraFees'
  | 'discountAmount'
  | 'warrantyDays'
> & { readonly label: string };

/** A customer as an invoice names them. */
export type InvoicedCustomer = Pick<Row<typeof customers>, 'name' | 'primaryPhone' | 'nif'>;

/** What `case_cycles.bill` holds. A visit that is over has its extras: from then on its bill is fixed, also if it is 0. */
export interface VisitBill {
  readonly terms: VisitTerms;
  readonly extras?: FixedExtras | undefined;
  /**
   * Kept by the server with the invoice's number: a correction that arrives later is for the repair only. Older visits lack
   * it.
   */
  readonly invoiced?: readonly InvoicedDevice[];
  /** Whom the invoice was for, once that customer was merged into another. */
  readonly invoicedTo?: InvoicedCustomer;
}

interface FixedExtras extends Extras {
  readonly feeLines: readonly CaseFeeLine[];
  /** What is corrected later changes the stock and the costs, but not the invoice. Older visits lack them. */
  readonly parts?: readonly BilledPart[];
}

/** Undefined for visits of the time when no terms were kept. */
export function readVisitBill(stored: string | null | undefined): VisitBill | undefined {
  const bill = readObject(stored);
  return isJsonObject(bill.terms) ? (bill as unknown as VisitBill) : undefined;
}

/** The terms of a visit that begins now, as its row stores them. */
export function beginBill({
  taxEnabled,
  pricesIncludeTax,
  defaultTaxRate,
  roundTotalTo,
}: VisitTerms): string {
  return JSON.stringify({ terms: { taxEnabled, pricesIncludeTax, defaultTaxRate, roundTotalTo } });
}

interface Priced {
  readonly amount: number;
  readonly taxRateBp: number;
}

/** What a visit costs: the prices of its devices and its fees, less the discount, with tax, rounded. */
export function billOf(
  devices: readonly Priced[],
  { fees, ...discounts }: Besides,
  { taxEnabled, pricesIncludeTax, roundTotalTo }: Omit<VisitTerms, 'defaultTaxRate'>,
) {
  const amounts = devices.map(({ amount }) => amount);
  const subtotal = sumOf(amounts) + fees;
  const discount = discountOf(subtotal, discounts);
  const shares = spreadProportionally(discount, [...amounts, fees]);
  const taxes = devices.map(({ amount, taxRateBp }, index) =>
    taxEnabled ? taxOf(amount - shares[index]!, taxRateBp, pricesIncludeTax) : 0,
  );
  const exact = subtotal - discount + (pricesIncludeTax ? 0 : sumOf(taxes));
  const total = roundToStep(exact, roundTotalTo);
  return { taxes, fees, discount, rounding: total - exact, total };
}

type BilledDevice = Pick<Row<typeof caseItems>, 'billableAmount' | 'taxAmount'>;

/** The stored prices of a visit's devices, with the tax that comes on top. */
export function priceOf(devices: readonly BilledDevice[], { pricesIncludeTax }: VisitTerms): number {
  return sumOf(
    devices,
    ({ billableAmount, taxAmount }) => billableAmount + (pricesIncludeTax ? 0 : taxAmount),
  );
}

/** How the prices of the devices lead to the total of a visit whose extras are not stored: it is not over, or an older one. */
export function explainTotal(
  total: number,
  devices: readonly BilledDevice[],
  { fees, ...discounts }: Besides,
  terms: VisitTerms,
): Extras {
  const rest = total - priceOf(devices, terms);
  const discount = discountOf(sumOf(devices, ({ billableAmount }) => billableAmount) + fees, discounts);
  const rounding = rest - fees + discount;
  if (Math.abs(rounding) <= terms.roundTotalTo / 2) return { fees, discount, rounding };
  // The fees or the discount have changed since, so only the difference is known.
  return { fees: Math.max(0, rest), discount: Math.max(0, -rest), rounding: 0 };
}
