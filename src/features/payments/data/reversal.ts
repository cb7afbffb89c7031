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

/**
 * Whether somebody whom the shop does not know paid for a sale. Nobody would owe that without the payment, so it is the sale
 * that is voided.
 */
export function isOfWalkIn({ saleId, customerId }: Pick<PaymentListItem, 'saleId' | 'customerId'>): boolean {
  return saleId !== null && customerId === null;
}

type Reversible = Pick<PaymentListItem, 'localDirty' | 'isReversed' | 'type' | 'saleId' | 'customerId'>;

/** Whether the server can take a payment back: it has to know it, and a loss or a reversal is none. */
export function canReverse(payment: Reversible): boolean {
  const { localDirty, isReversed, type } = payment;
  const isMoney = type !== 'reversal' && type !== 'write_off';
  return !localDirty && !isReversed && isMoney && !isOfWalkIn(payment);
}
