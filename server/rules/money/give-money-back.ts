import type { PaymentMethod } from '#core/codes/payments.ts';
import type { Row } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import type { payments } from '#core/db/tables/payments.ts';
import { cashSessionAt } from '#features/cash-register/data/sessions/open-cash-session.ts';
import type { Member } from '../../accounts/member.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { caseTotals } from '../cases/case-totals.ts';
import { bookPayment, type NewPayment } from './book-payment.ts';
import { type HeldMoney, heldForRepair } from './held-for-repair.ts';

type Repair = Row<typeof cases>;

interface Cancellation {
  readonly asRefund: boolean;
  readonly at: number;
  /** The version of the repair that the member saw when they cancelled it. */
  readonly seenVersion: number;
}

/**
 * What a cancelled repair was paid and does not cost returns to its customer: as money, or as credit for another time.
 * The latest payments go back first.
 */
export async function giveMoneyBack(
  shop: ShopWriter,
  member: Member,
  { id: caseId }: Repair,
  { asRefund, at, seenVersion }: Cancellation,
): Promise<void> {
  await caseTotals.bringUpToDate(shop, [caseId]);
  const repair = (await shop.read(cases, caseId))!;
  // Nobody hands out money that came in on another device meanwhile.
  const wasSeen = ({ shares }: HeldMoney) =>
    shares.every((share) => share.syncVersion <= seenVersion || share.originDeviceId === member.deviceId);
  let left = -repair.balance;
  for (const held of await heldForRepair(shop, caseId)) {
    const amount = Math.min(left, held.amount);
    if (amount <= 0) continue;
    left -= amount;
    const { payment } = held;
    if (asRefund && wasSeen(held)) await refund(shop, member, repair, { amount, method: payment.method, at });
    else await leaveAsCredit(shop, member, repair, { payment, amount, at });
  }
}

interface Credit {
  readonly payment: Row<typeof payments>;
  readonly amount: number;
  readonly at: number;
}

/** Takes some of a payment from its repair, for the customer to spend on something else. */
export async function leaveAsCredit(
  shop: ShopWriter,
  member: Member,
  repair: Repair,
  { payment, amount, at }: Credit,
): Promise<void> {
  const { id: caseId, branchId } = repair;
  // Credit that was spent can only come back as a payment of its own.
  if (payment.method === 'customer_credit') {
    return refund(shop, member, repair, { amount, method: payment.method, at });
  }
  const share = { paymentId: payment.id, caseId, amount: -amount, branchId };
  await shop.create(paymentAllocations, { ...share, kind: 'release_to_credit' });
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
