import { money } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { readPaidLosses } from '#features/payments/data/index.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { Step } from '../../sync/apply-operation.ts';
import { Conflict } from '../../sync/conflict.ts';
import { caseTotals } from '../cases/case-totals.ts';
import { noteShare } from './known-shares.ts';

/**
 * Turns money into the customer's credit if its repair was deleted by somebody else. Refuses credit for a deleted repair, or for
 * that of another customer. All that is paid for an open repair stays with it, whatever it costs at the moment.
 */
export const allocationStep: Step = async (shop, { op, entity_id: id }) => {
  if (op !== 'create') return;
  await noteShare(shop, id);
  const { caseId, paymentId, amount, kind, branchId } = (await shop.read(paymentAllocations, id))!;
  await caseTotals.bringUpToDate(shop, [caseId]);
  const repair = await shop.read(cases, caseId);
  if (!repair) return;
  if (repair.deletedAt !== null) {
    if (kind === 'credit_applied') throw new Conflict('entity_deleted');
    await shop.delete(paymentAllocations, id);
    return;
  }
  const payment = (await shop.read(payments, paymentId))!;
  // Money that was paid for this repair stays with it, even if the repair has moved to another customer.
  const isCredit = payment.method === 'customer_credit' || payment.caseId !== caseId;
  if (isCredit && payment.customerId !== repair.customerId) throw new Conflict('insufficient_credit');
  const lastVisit = await readLastVisit(shop, caseId, payment.receivedAt);
  const { closedAt, balance } = lastVisit ?? repair;
  const cameAfterTheEnd = closedAt !== null && payment.receivedAt >= closedAt;
  // What was paid before the end of the present visit is part of its surplus: see `surplusIsCredit`.
  if (!lastVisit && !cameAfterTheEnd) return;
  // If the debt was written off, this payment reverses the write-off, also if the repair is open again by now.
  const ended = { id: caseId, status: 'delivered' } as const;
  const tooMuch = Math.min(amount, Math.max(0, -balance));
  for (const loss of await readPaidLosses(shop.tx, ended, tooMuch)) {
    const back = { paymentId: loss.paymentId, caseId, branchId, amount: -loss.amount } as const;
    await shop.create(paymentAllocations, { ...back, kind: 'reversal' });
  }
};

/** When the visit of this moment ended, and what is owed for the repair up to then, if it has come back since. */
function readLastVisit({ tx }: ShopWriter, caseId: string, at: number) {
  return tx.first(
    sql`SELECT y.closed_at,
          (SELECT sum(b.billed_total) FROM ${caseCycles} b WHERE b.case_id = y.case_id AND b.number <= y.number)
            - (SELECT coalesce(sum(a.amount), 0) FROM ${paymentAllocations} a JOIN ${payments} p ON p.id = a.payment_id
               WHERE a.case_id = y.case_id AND ${notDeleted('a')} AND p.received_at < next.opened_at) AS balance
        FROM ${caseCycles} y JOIN ${caseCycles} next ON next.case_id = y.case_id AND next.number = y.number + 1
        WHERE y.case_id = ${caseId} AND next.opened_at > ${at} ORDER BY y.number LIMIT 1`,
    { ...pick(caseCycles, 'closedAt'), balance: money() },
  );
}
