import { sumOf } from '#core/data/group-by.ts';
import { type HeldPayment, owedAgainBy } from './held-payment.ts';
import type { PaymentListItem } from './list-payments.ts';
import type { PaymentDetail } from './payment-detail.ts';

type Part = { readonly amount: number };

interface Used extends Pick<PaymentDetail, 'amount' | 'saleId'> {
  readonly allocations: readonly Part[];
  readonly settledSales?: readonly Part[];
}

/** The part of a payment that no repair or sale on credit has used. A payment made for a sale is always used. */
export function unallocatedAmount({ amount, allocations, settledSales = [], saleId }: Used): number {
  return saleId === null ? amount - sumOf([...allocations, ...settledSales], (part) => part.amount) : 0;
}

/**
 * Whether a sale was paid by a customer without a name. If that payment was reversed, nobody would owe the money, so
 * the sale has to be voided instead.
 */
export function isOfWalkIn({ saleId, customerId }: Pick<PaymentListItem, 'saleId' | 'customerId'>): boolean {
  return saleId !== null && customerId === null;
}

/** What is booked to take a payment back. The stamp duty that the customer paid on top goes with it. */
export function takenBack(
  { stampDutyAmount }: Pick<PaymentListItem, 'stampDutyAmount'>,
  held: Pick<HeldPayment, 'amount'>,
) {
  return { amount: -held.amount, stampDutyAmount: -stampDutyAmount };
}

/** What somebody has to know before they take a payment back: the money that moves, and what the customer then owes again. */
export function reversalSeen(payment: Pick<PaymentListItem, 'stampDutyAmount'>, held: HeldPayment) {
  const { amount, stampDutyAmount } = takenBack(payment, held);
  return { amount: -amount - stampDutyAmount, owed: owedAgainBy(held) };
}

type Reversible = Pick<PaymentListItem, 'localDirty' | 'isReversed' | 'type' | 'saleId' | 'customerId'>;

/**
 * Whether the server can reverse a payment: it must have received it, and it cannot reverse a write-off or a reversal.
 */
export function canReverse(payment: Reversible): boolean {
  const { localDirty, isReversed, type } = payment;
  const isMoney = type !== 'reversal' && type !== 'write_off';
  return !localDirty && !isReversed && isMoney && !isOfWalkIn(payment);
}
