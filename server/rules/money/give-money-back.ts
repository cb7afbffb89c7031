import type { PaymentMethod } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { type HeldMoney, readHeldForRepair, takenFrom } from '#features/payments/data/index.ts';
import type { Member } from '../../accounts/member.ts';
import type { ToldDrawer } from '../../money/workplace.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { Conflict } from '../../sync/conflict.ts';
import { caseTotals } from '../cases/case-totals.ts';
import { bookPayment, type NewPayment } from './book-payment.ts';
import { readKnownShares } from './known-shares.ts';
import { putInDrawer } from './put-in-drawer.ts';

type Repair = Row<typeof cases>;

interface Cancellation {
  readonly at: number;
  /** The version of the repair that the member saw when they cancelled it. */
  readonly seenVersion: number;
  readonly drawer: ToldDrawer;
}

/**
 * Refunds what a cancelled repair was paid beyond its cost, the latest payments first, each by its own method. Only
 * payments that the member knew about are refunded, as they handed out no more. Credit stays credit. If others have
 * already refunded the money, the action is refused.
 */
export async function giveMoneyBack(
  shop: ShopWriter,
  member: Member,
  { id: caseId }: Repair,
  { at, seenVersion, drawer }: Cancellation,
): Promise<void> {
  await caseTotals.bringUpToDate(shop, [caseId]);
  const repair = (await shop.read(cases, caseId))!;
  const shares = await shop.find(paymentAllocations, sql`case_id = ${caseId}`);
  const known = await readKnownShares(shop, caseId, { member, version: seenVersion });
  if (paidBy(known) > paidBy(shares)) throw new Conflict('refund_exceeds_paid');
  const wasSeen = (held: HeldMoney) => held.shareIds.every((id) => known.some((share) => share.id === id));
  for (const held of takenFrom(await readHeldForRepair(shop.tx, shop, caseId), -repair.balance)) {
    const { method, amount } = held;
    if (method === 'customer_credit' || !wasSeen(held)) continue;
    await refund(shop, member, repair, { amount, method, at, drawer });
  }
}

const paidBy = (shares: readonly { readonly amount: number }[]) => sumOf(shares, ({ amount }) => amount);

interface Refund extends Pick<Cancellation, 'at' | 'drawer'> {
  readonly amount: number;
  readonly method: PaymentMethod | null;
}

async function refund(
  shop: ShopWriter,
  member: Member,
  { id: caseId, customerId, branchId, currency, cancelNote }: Repair,
  { amount, method, at, drawer }: Refund,
): Promise<void> {
  const payment: NewPayment = {
    type: 'refund',
    amount: -amount,
    receivedAt: at,
    reason: cancelNote,
    caseId,
    customerId,
    branchId: drawer.branchId ?? branchId,
    currency,
    method,
    cashSessionId: method === 'cash' ? drawer.cashSessionId : null,
  };
  const id = await bookPayment(shop, member, payment, [{ caseId, amount: -amount }]);
  await putInDrawer(shop, sql`m.id = ${id}`);
}
