import { isOnlineMethod } from '#core/codes/payments.ts';
import { money, uuid } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import { requireRow } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import { addReshapeTables } from '#core/sync/pull/reshape-tables.ts';
import { readStateNumber } from '#core/sync/sync-state.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { dayOf } from '#core/time/day.ts';
import type { Zone } from '#core/time/zone.ts';
import { followCustomerMoney } from './follow-customer-money.ts';
import { type HeldPayment, MoneyNotHeld, readHeldPayment } from './held-payment.ts';
import { isCounted } from './is-counted.ts';
import type { PaymentDetail } from './payment-detail.ts';
import { isOfWalkIn } from './reversal.ts';
import { releaseSurplus } from './surplus.ts';

const alreadyCounted = text(
  'La caisse de ce paiement est clôturée : il ne peut plus être supprimé.',
  "This payment's cash session is closed: it can no longer be deleted.",
  'صندوق هذه الدفعة مُقفل: لم يعد بالإمكان حذفها.',
);

/** Whether the shop still holds the whole payment: nothing was refunded, and no credit from it was spent. */
export function isUntouched(
  { amount }: Pick<PaymentDetail, 'amount'>,
  { amount: held, owedAgain, isRefunded }: HeldPayment,
): boolean {
  return held === amount && owedAgain.length === 0 && !isRefunded;
}

type Deletable = Pick<
  PaymentDetail,
  | 'receivedAt'
  | 'createdAt'
  | 'isReversed'
  | 'reversal'
  | 'type'
  | 'isSessionClosed'
  | 'gateway'
  | 'method'
  | 'amount'
  | 'held'
  | 'saleId'
  | 'customerId'
>;

/**
 * A payment that was entered by mistake can be deleted on the same day. Not if the drawer was counted since, or some
 * of the money was given back or spent.
 */
export function canDeletePayment(payment: Deletable, now: number, zone: Zone): boolean {
  const today = dayOf(now, zone);
  const isOfToday = [payment.receivedAt, payment.createdAt].every((time) => dayOf(time, zone) === today);
  const isTakenBack = payment.isReversed || payment.reversal !== undefined || payment.type === 'reversal';
  const isOnline = payment.gateway !== null || isOnlineMethod(payment.method);
  const isLeft = isUntouched(payment, payment.held) && !payment.isSessionClosed;
  return isOfToday && !isTakenBack && isLeft && !isOnline && !isOfWalkIn(payment);
}

/** The drawer was counted after the payment had been shown. */
export class PaymentCounted extends ExplainedError {
  override name = 'PaymentCounted';

  constructor(paymentId: string) {
    super(`PaymentCounted: ${paymentId}`, alreadyCounted);
  }
}

/**
 * Deletes a payment that was entered by mistake, and undoes its effects on the repairs and the customer.
 *
 *     await writer.transaction(deletePayment, { id, reason });
 */
export async function deletePayment(
  tx: SyncTransaction,
  { id, reason }: { readonly id: string; readonly reason: string },
): Promise<void> {
  const payment = await requireRow(tx, payments, tx.actor.tenantId, id);
  if (await isCounted(tx, payment)) throw new PaymentCounted(id);
  const held = await readHeldPayment(tx, tx.actor.tenantId, payment);
  if (!isUntouched(payment, held)) throw new MoneyNotHeld(id);
  // If the server sent its totals before it knew this payment, they never included it, and it will not send a
  // correction. So repairs and customers are read anew.
  const pulledAt = (await readStateNumber(tx, 'last_pull_at')) ?? 0;
  if (payment.syncVersion === 0 && pulledAt >= payment.createdAt) {
    await addReshapeTables(tx, [cases.name, customers.name]);
  }
  await followCustomerMoney(tx, payment.customerId, () => removePayment(tx, id, reason.trim()));
}

async function removePayment(tx: SyncTransaction, id: string, deletedReason: string): Promise<void> {
  const shares = await tx.all(
    sql`SELECT case_id, sum(amount) AS amount FROM ${paymentAllocations}
        WHERE payment_id = ${id} AND ${notDeleted()} GROUP BY case_id`,
    { caseId: uuid(), amount: money() },
  );
  await tx.delete(payments, id, { reason: deletedReason, keepsTrace: true });
  // The server deletes the allocations together with the payment.
  await tx.batch([
    sql`UPDATE ${payments} SET deleted_reason = ${deletedReason} WHERE id = ${id}`,
    sql`UPDATE ${paymentAllocations} SET deleted_at = ${tx.now} WHERE payment_id = ${id}`,
  ]);
  for (const { caseId, amount } of shares) {
    const repair = await tx.first(sql`SELECT * FROM ${cases} WHERE id = ${caseId}`, cases);
    if (!repair) continue;
    const { paidTotal, balance } = repair;
    await tx.update(cases, caseId, { paidTotal: paidTotal - amount, balance: balance + amount });
    await releaseSurplus(tx, caseId);
  }
}
