/*
 * Works out how much of each payment for a repair could still be handed back. It adds up the
 * shares by payment, collects the negative sums by method, and then deducts these from the
 * positive ones, starting with the latest.
 */
import type { PaymentMethod } from '#core/codes/payments.ts';
import { groupBy, sumOf } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';

/** What is left of a payment for a repair. */
export interface HeldMoney {
  readonly payment: Row<typeof payments>;
  readonly amount: number;
  readonly shares: readonly Row<typeof paymentAllocations>[];
}

/** The payments for a repair, less what was reversed or refunded by the same method, the latest first. */
export async function heldForRepair(shop: ShopWriter, caseId: string): Promise<HeldMoney[]> {
  const shares = groupBy(
    await shop.find(paymentAllocations, sql`case_id = ${caseId}`),
    ({ paymentId }) => paymentId,
  );
  // A reversed payment and its reversal both drop out here, so they are not deducted a second time
  // below.
  const isMoney = sql`type NOT IN ('reversal', 'write_off') AND is_reversed = 0`;
  const paid = await shop.find(payments, sql`id IN ${[...shares.keys()]} AND ${isMoney}`);
  const sums = paid.map((payment) => {
    const own = shares.get(payment.id)!;
    return { payment, shares: own, amount: sumOf(own, ({ amount }) => amount) };
  });

  const returned = new Map<PaymentMethod | null, number>();
  const returnedBy = (method: PaymentMethod | null) => returned.get(method) ?? 0;
  for (const { payment, amount } of sums.filter(({ amount }) => amount < 0)) {
    // The amount is negative, so subtracting it makes the returned sum grow.
    returned.set(payment.method, returnedBy(payment.method) - amount);
  }
  return sums
    .filter(({ amount }) => amount > 0)
    .sort((a, b) => b.payment.receivedAt - a.payment.receivedAt)
    .map((held) => {
      const { method } = held.payment;
      // Uses up the returned sum from one payment to the next, which is why the sorting comes
      // first. With 1000, a later 500 and 700 refunded, the 500 drop to 0 and the 1000 to 800.
      // Payments left with 0 stay in the list.
      const gone = Math.min(held.amount, returnedBy(method));
      returned.set(method, returnedBy(method) - gone);
      return { ...held, amount: held.amount - gone };
    });
}
