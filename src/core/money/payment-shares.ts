import type { Reader } from '#core/db/database.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';

/**
 * A condition on allocations `a`: those that a payment had at a moment. A repair can give a part of it back later, when it is
 * cancelled or costs less, and take it back from the credit that it had become.
 */
export function allocatedBy(at: number): Sql {
  return sql`(a.amount > 0 AND a.kind <> 'release_to_credit' OR a.created_at <= ${at})`;
}

/** A condition on rows: they stood at a moment, even if they were deleted since. */
export function stoodAt(at: number, alias: string): Sql {
  return sql`coalesce(${new Sql(alias)}.deleted_at >= ${at}, 1)`;
}

/** The repair's share of each payment, by payment; with a time, as it was then. One payment can cover several repairs. */
export async function readPaymentShares(
  read: Reader,
  tenantId: string,
  caseId: string,
  at = Number.MAX_SAFE_INTEGER,
): Promise<ReadonlyMap<string, number>> {
  const shares = await read.all(
    sql`SELECT a.payment_id, sum(a.amount) AS amount FROM ${paymentAllocations} a
        WHERE a.case_id = ${caseId} AND a.tenant_id = ${tenantId} AND ${stoodAt(at, 'a')} AND ${allocatedBy(at)}
        GROUP BY a.payment_id`,
    pick(paymentAllocations, 'paymentId', 'amount'),
  );
  return new Map(shares.map(({ paymentId, amount }) => [paymentId, amount]));
}
