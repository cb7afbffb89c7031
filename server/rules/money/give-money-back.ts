import type { PaymentMethod } from '#core/codes/payments.ts';
import type { Row } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { cashSessionAt } from '#features/cash-register/data/sessions/open-cash-session.ts';
import type { Member } from '../../accounts/member.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { caseTotals } from '../cases/case-totals.ts';
import { bookPayment, type NewPayment } from './book-payment.ts';
import { type HeldMoney, heldForRepair } from './held-for-repair.ts';

type Repair = Row<typeof cases>;

interface Cancellation {
  readonly at: number;
  /** The version of the repair that the member saw when they cancelled it. */
  readonly seenVersion: number;
}

/**
 * Hands out what a cancelled repair was paid and does not cost, in the ways in which it came, the latest payments first.
 * What the member did not know of stays, and so does credit: it can be spent again.
 */
export async function giveMoneyBack(
  shop: ShopWriter,
  member: Member,
  { id: caseId }: Repair,
  { at, seenVersion }: Cancellation,
): Promise<void> {
  await caseTotals.bringUpToDate(shop, [caseId]);
  const repair = (await shop.read(cases, caseId))!;
  const wasSeen = ({ shares }: HeldMoney) =>
    shares.every((share) => share.syncVersion <= seenVersion || share.originDeviceId === member.deviceId);
  let left = -repair.balance;
  for (const held of await heldForRepair(shop, caseId)) {
    const amount = Math.min(left, held.amount);
    if (amount <= 0) continue;
    left -= amount;
    const { method } = held.payment;
    if (method !== 'customer_credit' && wasSeen(held))
      await refund(shop, member, repair, { amount, method, at });
  }
}

async function refund(
  shop: ShopWriter,
  member: Member,
  { id: caseId, customerId, branchId, currency, cancelNote }: Repair,
  { amount, method, at }: { amount: number; method: PaymentMethod | null; at: number },
): Promise<void> {
  const { tenantId } = shop;
  const drawer = { tenantId, branchId, deviceId: member.deviceId };
  const payment: NewPayment = {
    type: 'refund',
    amount: -amount,
    receivedAt: at,
    reason: cancelNote,
    caseId,
    customerId,
    branchId,
    currency,
    method,
    cashSessionId: method === 'cash' ? await cashSessionAt(shop.tx, drawer, at) : null,
  };
  await bookPayment(shop, member, payment, [{ caseId, amount: -amount }]);
}
