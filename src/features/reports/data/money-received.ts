import { rowsInReach, within } from '#core/db/conditions.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { type Period, periodBounds } from '#core/time/period.ts';
import { countsFor } from './counts-for.ts';

/** The kinds of payments that move money. A write-off does not. */
const moneyMoves = ['deposit', 'partial', 'final', 'refund', 'reversal'];

/**
 * A condition on the payments `p`: money received in the period, and refunds as negative amounts. Spent credit is left
 * out, because it counted when it was paid. Members who only see their own repairs get the payments for those.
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
