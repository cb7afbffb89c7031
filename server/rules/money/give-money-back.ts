import { type PaymentMethod, paymentMethods } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import type { JsonObject } from '#core/data/json.ts';
import { wholeOf } from '#core/data/json-values.ts';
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
  /** What they handed out, by method. Undefined if it is an earlier version of the app, which does not say. */
  readonly handedOut: JsonObject | undefined;
  readonly drawer: ToldDrawer;
}

/**
 * Refunds what a cancelled repair was paid beyond its cost, as the member handed it out, even if others have corrected a payment
 * since. If the app does not say, it was the latest payments that they knew about, each by its own method. Credit stays
 * credit. If others have already refunded the money, the action is refused.
 */
export async function giveMoneyBack(
  shop: ShopWriter,
  member: Member,
  { id: caseId }: Repair,
  { at, seenVersion, handedOut, drawer }: Cancellation,
): Promise<void> {
  await caseTotals.bringUpToDate(shop, [caseId]);
  const repair = (await shop.read(cases, caseId))!;
  const shares = await shop.find(paymentAllocations, sql`case_id = ${caseId}`);
  const known = await readKnownShares(shop, caseId, { member, version: seenVersion });
  if (paidBy(known) > paidBy(shares)) throw new Conflict('refund_exceeds_paid');
  const wasSeen = (held: HeldMoney) => held.shareIds.every((id) => known.some((share) => share.id === id));
  const surplus = -repair.balance;
  const back = handedOut
    ? takenFrom(partsOf(handedOut), surplus)
    : takenFrom(await readHeldForRepair(shop.tx, shop, caseId), surplus).filter(wasSeen);
  for (const { method, amount } of back) {
    if (method === 'customer_credit') continue;
    await refund(shop, member, repair, { amount, method, at, drawer });
  }
}

const partsOf = (handedOut: JsonObject) =>
  paymentMethods.all.map((method) => ({ method, amount: Math.max(0, wholeOf(handedOut[method]) ?? 0) }));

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
