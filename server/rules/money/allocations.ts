import { isClosedStatus } from '#core/codes/cases.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { Conflict, type Step } from '../../sync/apply-operation.ts';
import { caseTotals } from '../cases/case-totals.ts';
import { leaveAsCredit } from './give-money-back.ts';

/**
 * Money for a repair that somebody else has deleted meanwhile is the customer's credit, and so is what one that is over
 * does not need any more, and what settles one that was settled already. Credit is not spent on a repair that is gone.
 */
export const allocationStep: Step = async (shop, { op, entity_id: id }, member) => {
  if (op !== 'create') return;
  const { caseId, paymentId, amount, kind } = (await shop.read(paymentAllocations, id))!;
  await caseTotals.bringUpToDate(shop, [caseId]);
  const repair = await shop.read(cases, caseId);
  if (!repair) return;
  if (repair.deletedAt !== null) {
    if (kind === 'credit_applied') throw new Conflict('entity_deleted');
    await shop.delete(paymentAllocations, id);
    return;
  }
  const tooMuch = Math.min(amount, -repair.balance);
  if (tooMuch <= 0) return;
  const payment = (await shop.read(payments, paymentId))!;
  const isSettledTwice = payment.type === 'final' && tooMuch === amount;
  if (!isClosedStatus(repair.status) && !isSettledTwice) return;
  await leaveAsCredit(shop, member, repair, { payment, amount: tooMuch, at: payment.receivedAt });
};
