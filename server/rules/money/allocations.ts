import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { readLosses } from '#features/payments/data/index.ts';
import type { Step } from '../../sync/apply-operation.ts';
import { Conflict } from '../../sync/conflict.ts';
import { caseTotals } from '../cases/case-totals.ts';
import { noteShare } from './known-shares.ts';

/**
 * Money for a repair that somebody else has deleted meanwhile is the customer's credit, and so is what settles one that was
 * settled already. Credit is not spent on a repair that is gone, nor on another customer's.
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
  // What was taken for the repair itself stays there, should that have moved to another customer since.
  const isCredit = payment.method === 'customer_credit' || payment.caseId !== caseId;
  if (isCredit && payment.customerId !== repair.customerId) throw new Conflict('insufficient_credit');
  if (payment.type !== 'final' || -repair.balance < amount) return;
  // Where the debt was given up meanwhile, it is that which they have paid.
  let left = amount;
  for (const loss of await readLosses(shop.tx, caseId)) {
    const back = Math.min(left, loss.amount);
    left -= back;
    const undone = { paymentId: loss.paymentId, caseId, branchId, amount: -back, kind: 'reversal' } as const;
    if (back > 0) await shop.create(paymentAllocations, undone);
  }
  const release = { paymentId, caseId, branchId, amount: -left, kind: 'release_to_credit' } as const;
  if (left > 0) await shop.create(paymentAllocations, release);
};
