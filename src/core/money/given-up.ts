import { notDeleted } from '#core/db/conditions.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';

/** How much of a repair's price the shop has written off. It counts as settled, though nobody paid it. */
export function givenUpOf(caseId: string | Sql): Sql {
  return sql`coalesce((
    SELECT sum(a.amount) FROM ${paymentAllocations} a JOIN ${payments} p ON p.id = a.payment_id
    WHERE a.case_id = ${caseId} AND p.type = 'write_off' AND ${notDeleted('a')}
  ), 0)`;
}
