import { openStatuses } from '#core/codes/cases.ts';
import { within } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { type Portion, readPortion } from '#core/db/portion.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { unpaid } from '#core/money/unpaid-repairs.ts';
import { service } from '#core/providers/index.ts';
import { figureQueryBy } from '#core/shop/figure-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { nowProvider } from '#core/time/now.ts';
import { type Period, periodBounds } from '#core/time/period.ts';
import {
  amongActive,
  type CaseSummary,
  countCases,
  everyActiveCase,
  readCases,
  uncollectedDaysSetting,
} from '#features/cases/data/index.ts';
import { countsFor } from '../counts-for.ts';
import { dashboardPeriodProvider } from './dashboard-period.ts';

/** The repairs that a figure of the dashboard counts. The same set is listed when the figure is opened. */
export type RepairSet =
  | { readonly of: 'toCall' | 'overdue' | 'uncollected' | 'received' | 'delivered' }
  | { readonly of: 'unpaid'; readonly customerId?: string | null }
  /** The repairs that a technician has to work on, or those without a technician. */
  | { readonly of: 'inWork'; readonly technicianId: string | null };

export interface Moment {
  readonly now: number;
  readonly period: Period;
  readonly uncollectedDays: number;
}

const momentProvider = service(
  'dashboardMoment',
  (ref): Moment => ({
    now: ref.watch(nowProvider),
    period: ref.watch(dashboardPeriodProvider),
    uncollectedDays: ref.watch(uncollectedDaysSetting),
  }),
  { whileWatched: true },
);

/** The statuses in which a technician is working on a repair or can begin. */
export const statusesInWork = ['quote_accepted', 'waiting_parts', 'in_progress'] as const;

/** The number of repairs in a set, and the first ones, which have waited longest. */
export const repairSetProvider = figureQueryBy('repairSet', undefined, readRepairSet, {
  follows: momentProvider,
});

export async function readRepairSet(
  read: Reader,
  viewer: Viewer,
  { set, limit }: { set: RepairSet; limit: number },
  moment: Moment,
): Promise<Portion<CaseSummary>> {
  const where = every(countsFor(viewer), inSet(set, viewer, moment));
  if (limit === 0) return { ...(await countCases(read, where)), rows: [] };
  const all = sql`SELECT c.id FROM ${cases} c WHERE ${where}`;
  const by = sql`${orders[set.of]}, c.id`;
  return readPortion(read, { all, by, limit }, (first) => readCases(read, first));
}

const orders: Record<RepairSet['of'], Sql> = {
  toCall: sql`c.status_changed_at`,
  overdue: sql`c.promised_at`,
  uncollected: sql`c.ready_at`,
  received: sql`c.received_at DESC`,
  delivered: sql`c.closed_at DESC`,
  unpaid: sql`c.balance DESC`,
  inWork: sql`c.promised_at IS NULL, c.promised_at`,
};

/**
 * A condition on the repairs `c`. Uses the filters of the list of active repairs where they exist, so that both show
 * the same.
 */
function inSet(set: RepairSet, seen: Viewer, { now, period, uncollectedDays }: Moment): Sql {
  const days = periodBounds(period);
  const viewer: Viewer = { ...seen, seesRepairs: 'all' };
  switch (set.of) {
    case 'toCall':
      return sql`c.status IN ${openStatuses} AND c.needs_contact`;
    case 'overdue':
      return amongActive(viewer, { ...everyActiveCase, overdue: true }, now);
    case 'uncollected':
      return amongActive(viewer, { ...everyActiveCase, uncollectedDays }, now);
    case 'received':
      return within(days, sql`c.received_at`);
    case 'delivered':
      // The plus keeps SQLite from going through all that were ever delivered.
      return sql`+c.status = 'delivered' AND ${within(days, sql`c.closed_at`)}`;
    case 'unpaid':
      return every(unpaid, set.customerId !== undefined && sql`c.customer_id IS ${set.customerId}`);
    case 'inWork':
      return sql`c.status IN ${statusesInWork} AND c.technician_id IS ${set.technicianId}`;
  }
}
