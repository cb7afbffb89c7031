/*
 * Gives each day of a period the money received and the profit on delivered repairs. Payments and
 * closed cycles are read separately, summed under the day keys from timeBuckets, and joined by
 * walking those keys. Cycles are read only for a viewer who sees costs.
 */
import { sumOf } from '#core/data/group-by.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { payments } from '#core/db/tables/payments.ts';
import { figureQuery } from '#core/shop/figure-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import type { Day } from '#core/time/day.ts';
import { type Period, periodBounds } from '#core/time/period.ts';
import { listClosedCycles } from '../closed-cycles.ts';
import { endedWithin } from '../current-cycle.ts';
import { receivedIn } from '../money-received.ts';
import { sumsBy } from '../sums-by.ts';
import { timeBuckets } from '../time-buckets.ts';
import { dashboardPeriodProvider } from './dashboard-period.ts';

export interface DayOfRevenue {
  readonly day: Day;
  readonly collected: number;
  /** The profit on repairs delivered on that day. Null if it is unknown, undefined if this member may not see it. */
  readonly margin: number | null | undefined;
}

/** Every day of the period, including those without revenue. */
export const revenueProvider = figureQuery('revenue', undefined, readRevenue, {
  needsOneOf: ['reports.financial'],
  follows: dashboardPeriodProvider,
});

export async function readRevenue(read: Reader, viewer: Viewer, period: Period): Promise<DayOfRevenue[]> {
  const { keys, keyOf } = timeBuckets(period, 'day');
  const received = await read.all(
    sql`SELECT p.received_at, p.amount FROM ${payments} p WHERE ${receivedIn(period, viewer)}`,
    pick(payments, 'receivedAt', 'amount'),
  );
  const closed = viewer.seesCosts
    ? await listClosedCycles(read, viewer, endedWithin(periodBounds(period)))
    : [];
  const collected = sumsBy(
    received,
    ({ receivedAt }) => keyOf(receivedAt),
    ({ amount }) => amount,
  );
  const delivered = closed.filter(({ outcome }) => outcome === 'delivered');
  // Billed 10,000 with 1,500 of tax and a cost of 4,000 gives 4,500. A null cost counts as 0 here,
  // but that sum is not shown, because the day is then in unknown.
  const margins = sumsBy(
    delivered,
    ({ closedAt }) => keyOf(closedAt),
    ({ billed, devices, cost }) => billed - sumOf(devices, ({ taxAmount }) => taxAmount) - (cost ?? 0),
  );
  // One delivered repair without a known cost makes the margin of its whole day unknown, whatever
  // the others earned.
  const unknown = new Set(delivered.flatMap(({ closedAt, cost }) => (cost === null ? keyOf(closedAt) : [])));
  // The right to see costs is checked before unknown days. A day without deliveries gets a margin
  // of 0, not null.
  return keys.map((day) => ({
    day,
    collected: collected.get(day) ?? 0,
    margin: !viewer.seesCosts ? undefined : unknown.has(day) ? null : (margins.get(day) ?? 0),
  }));
}
