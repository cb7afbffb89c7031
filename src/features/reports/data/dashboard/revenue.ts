import { currentPermissionsProvider } from '#core/auth/session.ts';
import { isWithin } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { payments } from '#core/db/tables/payments.ts';
import { service } from '#core/providers/index.ts';
import type { Day } from '#core/time/day.ts';
import { type Period, periodBounds } from '#core/time/period.ts';
import { listClosedCycles } from '../closed-cycles.ts';
import { isReceivedIn } from '../money-received.ts';
import { timeBuckets } from '../time-buckets.ts';
import { dashboardPeriodProvider } from './dashboard-period.ts';
import { figure, moneyViewerProvider } from './dashboard-viewer.ts';

export interface DayOfRevenue {
  readonly day: Day;
  readonly collected: number;
  /** What the repairs delivered that day left after their costs; nothing where those are not known, or not to be seen. */
  readonly margin: number | undefined;
}

const revenueViewerProvider = service('revenueViewer', (ref) =>
  ref.watch(currentPermissionsProvider).has('reports.financial') ? ref.watch(moneyViewerProvider) : undefined,
);

/** Each day of the period, those without money too. */
export const revenueProvider = figure(
  'revenue',
  (ref, { tenantId }) => {
    const period = ref.watch(dashboardPeriodProvider);
    const withMargin = ref.watch(currentPermissionsProvider).has('parts.view_buy_price');
    return (read) => readRevenue(read, tenantId, period, withMargin);
  },
  revenueViewerProvider,
);

export async function readRevenue(
  read: Reader,
  tenantId: string,
  period: Period,
  withMargin: boolean,
): Promise<DayOfRevenue[]> {
  const { keys, keyOf } = timeBuckets(period, 'day');
  const received = await read.all(
    sql`SELECT p.received_at, p.amount FROM ${payments} p WHERE ${isReceivedIn(period, tenantId)}`,
    pick(payments, 'receivedAt', 'amount'),
  );
  const closed = withMargin
    ? await listClosedCycles(read, tenantId, isWithin(periodBounds(period), sql`y.closed_at`))
    : [];
  const collected = sums(received, keyOf, (payment) => [payment.receivedAt, payment.amount]);
  const delivered = closed.filter(({ outcome }) => outcome === 'delivered');
  const margins = sums(delivered, keyOf, ({ closedAt, billed, cost = 0 }) => [closedAt, billed - cost]);
  const unknown = new Set(
    delivered.flatMap(({ closedAt, cost }) => (cost === undefined ? keyOf(closedAt) : [])),
  );
  return keys.map((day) => ({
    day,
    collected: collected.get(day) ?? 0,
    margin: withMargin && !unknown.has(day) ? (margins.get(day) ?? 0) : undefined,
  }));
}

function sums<T>(rows: readonly T[], keyOf: (instant: number) => Day, of: (row: T) => [number, number]) {
  const byDay = new Map<Day, number>();
  for (const row of rows) {
    const [instant, amount] = of(row);
    const day = keyOf(instant);
    byDay.set(day, (byDay.get(day) ?? 0) + amount);
  }
  return byDay;
}
