import type { Currency } from './currency.ts';
import { shownAmount } from './format-money.ts';
import { percentOf } from './percent.ts';

export interface Discount {
  readonly discountAmount: number;
  /** Used instead of the amount. */
  readonly discountPercentBp: number | null;
}

/** What a discount takes off a price: never more than the price itself. */
export function discountOf(price: number, { discountAmount, discountPercentBp }: Discount): number {
  const most = Math.max(0, price);
  const wanted = discountPercentBp === null ? discountAmount : percentOf(most, discountPercentBp);
  return Math.min(Math.max(0, wanted), most);
}

/** The discount that stands above a subtotal: 1 005 DA less 10 % are shown as 905 DA, so the discount has to read 100 DA. */
export function shownDiscount(
  { discountAmount, subtotal }: { readonly discountAmount: number; readonly subtotal: number },
  currency: Currency,
): number {
  return discountAmount + subtotal - shownAmount(subtotal, currency);
}
