import { type Sql, sql } from '#core/db/sql.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';

/**
 * An SQL condition: money was taken for the repair, even if it was given back since. Such a repair cannot be deleted.
 */
export function withPayments(caseId: string | Sql): Sql {
  return sql`(EXISTS (SELECT 1 FROM ${payments} WHERE case_id = ${caseId})
    OR EXISTS (SELECT 1 FROM ${paymentAllocations} WHERE case_id = ${caseId}))`;
}
