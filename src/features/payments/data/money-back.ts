import { type PaymentMethod, paymentMethods } from '#core/codes/payments.ts';
import { groupBy, sumOf } from '#core/data/group-by.ts';
import { liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

interface Part {
  readonly method: PaymentMethod | null;
  readonly amount: number;
}

/**
 * What a customer gets back, in centimes by method. What they had paid from their credit becomes credit again, so nothing of it
 * leaves the shop.
 */
export type MoneyBack = Readonly<Record<PaymentMethod, number>>;

/** Adds up by method what goes back: `moneyBackOf([{ method: 'cash', amount: 5000 }]).cash`. */
export function moneyBackOf(parts: readonly Part[]): MoneyBack {
  const sums = paymentMethods.all.map((method) => [
    method,
    sumOf(
      parts.filter((part) => part.method === method),
      ({ amount }) => amount,
    ),
  ]);
  return Object.fromEntries(sums);
}

/** What is left of a payment for a repair. */
export interface HeldMoney extends Part {
  readonly paymentId: string;
  /** The ids of the allocations that it was paid by. */
  readonly shareIds: readonly string[];
}

export const heldForRepairProvider = queryOfCase('heldForRepair', undefined, readHeldForRepair);

/** The payments for a repair, less what was reversed or refunded by the same method, the latest first. */
export async function readHeldForRepair(
  read: Reader,
  { tenantId }: OfShop,
  caseId: string,
): Promise<HeldMoney[]> {
  const shares = await read.all(
    sql`SELECT a.id, coalesce(o.id, p.id) AS payment_id, a.amount, p.method FROM ${paymentAllocations} a
          JOIN ${payments} p ON p.id = a.payment_id LEFT JOIN ${payments} o ON o.id = p.reversed_payment_id
        WHERE a.case_id = ${caseId} AND ${notDeleted('a')} AND ${liveRowsOf(tenantId, 'p')}
          AND coalesce(o.type, p.type) <> 'write_off'
        ORDER BY coalesce(o.received_at, p.received_at) DESC, payment_id DESC`,
    { ...pick(paymentAllocations, 'id', 'paymentId', 'amount'), ...pick(payments, 'method') },
  );
  const sums = Array.from(
    groupBy(shares, ({ paymentId }) => paymentId),
    ([paymentId, own]) => ({
      paymentId,
      method: own[0]!.method,
      amount: sumOf(own, ({ amount }) => amount),
      shareIds: own.map(({ id }) => id),
    }),
  );
  const returned = { ...moneyBackOf(sums.filter(({ amount }) => amount < 0)) };
  return sums.flatMap((held) => {
    if (held.amount <= 0 || held.method === null) return [];
    const gone = Math.min(held.amount, -returned[held.method]);
    returned[held.method] += gone;
    return { ...held, amount: held.amount - gone };
  });
}

/** As much of these amounts as makes up `whole`, beginning with the first. */
export function takenFrom<P extends { readonly amount: number }>(parts: readonly P[], whole: number): P[] {
  let left = whole;
  return parts.flatMap((part) => {
    const amount = Math.min(part.amount, left);
    left -= amount;
    return amount > 0 ? [{ ...part, amount }] : [];
  });
}
