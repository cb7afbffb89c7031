import type { PaymentMethod } from '#core/codes/payments.ts';
import { money, uuid } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';

/** How much of the payments for a repair can be refunded. A written-off debt was never paid, so it does not count. */
export const refundableProvider = queryOfCase('refundable', 0, (read, _, caseId) =>
  readRefundable(read, caseId),
);

export async function readRefundable(read: Reader, caseId: string): Promise<number> {
  return Math.max(0, (await readRefundables(read, [caseId])).get(caseId) ?? 0);
}

/**
 * The same for several repairs, without those that were never paid. With a method, only refunds by that method are
 * subtracted.
 */
export async function readRefundables(
  read: Reader,
  caseIds: readonly string[],
  method?: PaymentMethod | null,
): Promise<ReadonlyMap<string, number>> {
  const rows = await read.all(
    sql`SELECT a.case_id, sum(a.amount) AS amount FROM ${paymentAllocations} a
        JOIN ${payments} p ON p.id = a.payment_id LEFT JOIN ${payments} o ON o.id = p.reversed_payment_id
        WHERE a.case_id IN ${caseIds} AND ${notDeleted('a')} AND coalesce(o.type, p.type) <> 'write_off'
          AND ${method === undefined ? sql`1` : sql`NOT (p.type = 'refund' AND p.method IS NOT ${method})`}
        GROUP BY a.case_id`,
    { caseId: uuid(), amount: money() },
  );
  return new Map(rows.map(({ caseId, amount }) => [caseId, amount]));
}
