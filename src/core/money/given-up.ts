import { notDeleted } from '#core/db/conditions.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';

/**
 * How much of a repair's price the shop has written off, if need be only `since` a moment. It counts as settled, though nobody paid
 * it.
 */
export function givenUpOf(caseId: string | Sql, since: number | Sql = 0): Sql {
  return sql`coalesce((
    SELECT sum(a.amount) FROM ${paymentAllocations} a JOIN ${payments} p ON p.id = a.payment_id
    WHERE a.case_id = ${caseId} AND p.type = 'write_off' AND p.received_at >= ${since} AND ${notDeleted('a')}
  ), 0)`;
}

/**
 * The moment from which on write-offs of a repair `c` belong to its present visit. Debts of earlier visits stay written off: what is
 * paid too much now was not paid for them.
 */
export const givenUpSince = sql`coalesce(
  (SELECT y.opened_at FROM ${caseCycles} y WHERE y.id = c.current_cycle_id AND y.number > 1), 0)`;
