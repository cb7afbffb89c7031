import { money } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { every, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { payments } from '#core/db/tables/payments.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import type { Period } from '#core/time/period.ts';
import { countsFor } from '../counts-for.ts';
import { receivedIn } from '../money-received.ts';
import { dashboardPeriodProvider } from './dashboard-period.ts';

/** What came in over the period by each method, refunds taken off. */
export const collectedProvider = shopQuery('collected', undefined, readCollected, {
  needs: ['reports.financial', 'payments.view'],
  follows: dashboardPeriodProvider,
});

/** Who does not see all repairs sees what was paid for theirs. */
export function readCollected(read: Reader, viewer: Viewer, period: Period) {
  const ofTheirs = sql`p.case_id IN (SELECT c.id FROM ${cases} c WHERE ${countsFor(viewer)})`;
  return read.all(
    sql`SELECT p.method, sum(p.amount) AS amount FROM ${payments} p
        WHERE ${every(receivedIn(period, viewer), viewer.seesRepairs !== 'all' && ofTheirs)}
        GROUP BY p.method HAVING sum(p.amount) <> 0 ORDER BY amount DESC`,
    { ...pick(payments, 'method'), amount: money() },
  );
}
