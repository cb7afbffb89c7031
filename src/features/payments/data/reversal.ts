import { sumOf } from '#core/data/group-by.ts';
import type { PaymentListItem } from './list-payments.ts';
import type { PaymentDetail } from './payment-detail.ts';

type Part = { readonly amount: number };

interface Used extends Pick<PaymentDetail, 'amount' | 'saleId'> {
  readonly allocations: readonly Part[];
  readonly settledSales?: readonly Part[];
}

/** What of a payment no repair has used, and no sale on credit. What was paid for a sale right away is spent. */
export function unallocatedAmount({ amount, allocations, settledSales = [], saleId }: Used): number {
  return saleId === null ? amount - sumOf([...allocations, ...settledSales], (part) => part.amount) : 0;
}

/** Whether the server can take a payment back: it has to know it, and a loss or a reversal is none. */
export function canReverse({
  localDirty,
  isReversed,
  type,
}: Pick<PaymentListItem, 'localDirty' | 'isReversed' | 'type'>): boolean {
  return !localDirty && !isReversed && type !== 'reversal' && type !== 'write_off';
}
