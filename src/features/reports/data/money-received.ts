import { notDeleted } from '#core/db/conditions.ts';
import { sampleRows } from '#core/db/sample-rows.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { type Period, periodBounds } from '#core/time/period.ts';

/** What is paid in or given back. A write-off moves no money. */
const moneyMoves = ['deposit', 'partial', 'final', 'refund', 'reversal'];

/**
 * A condition on the payments `p`: money that came in, or went back as a negative amount, in those days. Credit that a
 * customer uses up came in earlier.
 */
export function isReceivedIn(period: Period, tenantId: string): Sql {
  const { start, end } = periodBounds(period);
  return every(
    sql`p.tenant_id = ${tenantId} AND ${notDeleted('p')}`,
    sql`p.received_at >= ${start} AND p.received_at < ${end}`,
    sql`p.type IN ${moneyMoves} AND p.method <> 'customer_credit'`,
    sql`p.case_id IS NULL OR p.case_id NOT IN (${sampleRows})`,
    sql`p.customer_id IS NULL OR p.customer_id NOT IN (${sampleRows})`,
  );
}
