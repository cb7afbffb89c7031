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
