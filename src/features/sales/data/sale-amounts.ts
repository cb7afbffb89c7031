import { sumOf } from '#core/data/group-by.ts';
import type { Currency } from '#core/money/currency.ts';
import { type Discount, discountOf } from '#core/money/discount.ts';

/**
 * What a sale comes to: `saleAmounts([{ qty: 2, unitPrice: 500 }], { ...discount, currency })`. Nobody pays or gives back
 * centimes of a dinar: a percentage of whole dinars takes off whole dinars, and never more than it says.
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
