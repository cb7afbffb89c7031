import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { Conflict, type Step } from '../../sync/apply-operation.ts';
import { caseTotals } from '../cases/case-totals.ts';
import { noteShare } from './known-shares.ts';

/**
 * Money for a repair that somebody else has deleted meanwhile is the customer's credit, and so is what settles one that was
 * settled already. Credit is not spent on a repair that is gone.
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
  if (payment.type !== 'final' || -repair.balance < amount) return;
  const release = { paymentId, caseId, branchId, amount: -amount, kind: 'release_to_credit' } as const;
  await shop.create(paymentAllocations, release);
};
