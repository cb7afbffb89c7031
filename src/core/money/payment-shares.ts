import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';

/**
 * A condition on allocations `a`: those that a payment had at a moment. A repair can give a part of it back later, when it is
 * cancelled or costs less.
 */
export function allocatedBy(at: number): Sql {
  return sql`(a.amount > 0 OR a.created_at <= ${at})`;
}

/** The repair's share of each payment, by payment. One payment can cover several repairs. */
export async function readPaymentShares(
  read: Reader,
  tenantId: string,
  caseId: string,
): Promise<ReadonlyMap<string, number>> {
  const shares = await read.all(
    sql`SELECT payment_id, sum(amount) AS amount FROM ${paymentAllocations}
        WHERE case_id = ${caseId} AND ${liveRowsOf(tenantId)} GROUP BY payment_id`,
    pick(paymentAllocations, 'paymentId', 'amount'),
  );
  return new Map(shares.map(({ paymentId, amount }) => [paymentId, amount]));
}
