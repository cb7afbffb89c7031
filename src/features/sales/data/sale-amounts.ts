import { sumOf } from '#core/data/group-by.ts';
import type { Currency } from '#core/money/currency.ts';
import { type Discount, discountOf } from '#core/money/discount.ts';

/**
 * The totals of a sale: `saleAmounts([{ qty: 2, unitPrice: 500 }], { ...discount, currency })`. There are no coins
 * below a dinar, so a percentage of whole dinars is rounded down to whole dinars.
 */
export function saleAmounts(
  lines: readonly { readonly qty: number; readonly unitPrice: number }[],
  { currency, ...discount }: Discount & { readonly currency: Currency },
): { readonly subtotal: number; readonly discountAmount: number; readonly total: number } {
  const subtotal = sumOf(lines, ({ qty, unitPrice }) => qty * unitPrice);
  const exact = discountOf(subtotal, discount);
  const isPayable = currency !== 'DZD' || discount.discountPercentBp === null || subtotal % 100 !== 0;
  const discountAmount = isPayable ? exact : exact - (exact % 100);
  return { subtotal, discountAmount, total: subtotal - discountAmount };
}
