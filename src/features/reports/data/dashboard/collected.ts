/*
 * Sums up the money received by payment method, largest amount first. The provider runs
 * `readCollected` for the period chosen on the dashboard and asks for one of two rights, while the
 * function can also be called directly with any period.
 */
import { money, string } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { payments } from '#core/db/tables/payments.ts';
import { figureQuery } from '#core/shop/figure-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import type { Period } from '#core/time/period.ts';
import { receivedIn } from '../money-received.ts';
import { dashboardPeriodProvider } from './dashboard-period.ts';

/** The money received in the period, less refunds, by payment method. */
export const collectedProvider = figureQuery('collected', undefined, readCollected, {
  needsOneOf: ['reports.financial', 'payments.view'],
  follows: dashboardPeriodProvider,
});

/**
 * A method whose payments and refunds cancel out gets no row: 2,000 in and 2,000 back sum to 0.
 */
export function readCollected(read: Reader, viewer: Viewer, period: Period) {
  return read.all(
    sql`SELECT p.method, sum(p.amount) AS amount FROM ${payments} p
        WHERE ${receivedIn(period, viewer)}
        GROUP BY p.method HAVING sum(p.amount) <> 0 ORDER BY amount DESC`,
    { method: string(), amount: money() },
  );
}
