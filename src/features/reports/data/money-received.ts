import { rowsInReach, within } from '#core/db/conditions.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { type Period, periodBounds } from '#core/time/period.ts';
import { countsFor } from './counts-for.ts';

/** What is paid in or given back. A write-off moves no money. */
const moneyMoves = ['deposit', 'partial', 'final', 'refund', 'reversal'];

/**
 * A condition on the payments `p`: money that came in, or went back as a negative amount, in those days. Credit that a
 * customer uses up came in earlier. Who does not see all repairs sees what was paid for theirs.
 */
export function receivedIn(period: Period, viewer: Viewer): Sql {
  return every(
    rowsInReach(viewer, 'p'),
    viewer.seesRepairs !== 'all' &&
      sql`p.case_id IN (SELECT c.id FROM ${cases} c WHERE ${countsFor(viewer)})`,
    within(periodBounds(period), sql`p.received_at`),
    sql`p.type IN ${moneyMoves} AND p.method <> 'customer_credit'`,
  );
}
