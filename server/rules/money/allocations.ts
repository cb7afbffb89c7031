import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { readPaidLosses } from '#features/payments/data/index.ts';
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
  const cameAfterTheEnd = repair.closedAt !== null && payment.receivedAt >= repair.closedAt;
  if (!cameAfterTheEnd) return;
  // If the debt was written off, this payment reverses the write-off.
  const tooMuch = Math.min(amount, Math.max(0, -repair.balance));
  for (const loss of await readPaidLosses(shop.tx, repair, tooMuch)) {
    const back = { paymentId: loss.paymentId, caseId, branchId, amount: -loss.amount } as const;
    await shop.create(paymentAllocations, { ...back, kind: 'reversal' });
  }
};
