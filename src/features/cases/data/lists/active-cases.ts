import { openStatuses } from '#core/codes/cases.ts';
import { cameIn } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { service } from '#core/providers/index.ts';
import { figureQuery } from '#core/shop/figure-query.ts';
import { filteredList } from '#core/shop/filtered-list.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import { setting } from '#core/shop/tenant-settings.ts';
import { type Viewer, viewerProvider, visibleTo } from '#core/shop/viewer.ts';
import { DAY } from '#core/time/durations.ts';
import { nowProvider } from '#core/time/now.ts';
import { caseSearch, meantCase, statusAmong } from '../case-search.ts';
import { type CaseSummary, countCases, readCases } from '../case-summary.ts';
import { lateAt } from '../lateness.ts';
import { type ActiveCaseFilter, activeCaseLayoutProvider, everyActiveCase } from './active-case-view.ts';
import { countForBoard } from './board-counts.ts';

/** A condition on the repairs `c`: they are open and match the filter. */
export function amongActive(viewer: Viewer, filter: ActiveCaseFilter, now: number): Sql {
  const chosen = openStatuses.filter((status) => filter.statuses.has(status));
  const { uncollectedDays } = filter;
  return every(
    visibleTo(viewer),
    statusAmong(chosen.length > 0 ? chosen : openStatuses, filter.search),
    filter.mine && sql`c.technician_id = ${viewer.userId}`,
    filter.urgent && sql`c.priority = 'urgent'`,
    filter.withBalance && sql`c.balance > 0`,
    filter.overdue && lateAt(now),
    uncollectedDays !== undefined &&
      sql`c.status = 'ready_for_pickup' AND c.ready_at < ${now - uncollectedDays * DAY}`,
    caseSearch(filter.search),
  );
}

const soonestFirst = sql`c.priority = 'urgent' DESC, c.promised_at IS NULL, c.promised_at, ${cameIn}, c.id`;

/**
 * Urgent repairs first, then those promised soonest. For the board it reads the first ones of each status: those of the whole
 * shop could all be in one column.
 */
export function listActiveCases(
  read: Reader,
  where: Sql,
  limit: number,
  _viewer?: Viewer,
  layout?: 'list' | 'board',
): Promise<CaseSummary[]> {
  const inColumns = sql`SELECT c.id, row_number() OVER (ORDER BY ${soonestFirst}) AS place,
      row_number() OVER (PARTITION BY c.status ORDER BY ${soonestFirst}) AS place_in_column
    FROM ${cases} c WHERE ${where} ORDER BY place_in_column LIMIT ${limit}`;
  return readCases(
    read,
    layout === 'board'
      ? sql`SELECT id FROM (${inColumns}) ORDER BY place`
      : sql`SELECT c.id FROM ${cases} c WHERE ${where} ORDER BY ${soonestFirst} LIMIT ${limit}`,
  );
}

export const activeCases = filteredList('activeCases', {
  owner: viewerProvider,
  unfiltered: everyActiveCase,
  where: amongActive,
  rows: listActiveCases,
  layout: activeCaseLayoutProvider,
  meant: meantCase,
  totals: countForBoard,
  pageSize: 500,
  keepsFilter: true,
});

/** The number in the navigation: all open repairs that this member may see, whatever the list is filtered by. */
export const navActiveCaseCountProvider = figureQuery('navActiveCaseCount', 0, async (read, viewer) => {
  const { count } = await countCases(read, amongActive(viewer, everyActiveCase, 0));
  return count;
});

/** After how many days a repaired device that nobody collects is worth a reminder. */
export const uncollectedDaysSetting = setting('cases.uncollected_reminder_days', 7);

const uncollectedSinceProvider = service(
  'uncollectedSince',
  (ref) => ({
    uncollectedDays: ref.watch(uncollectedDaysSetting),
    now: ref.watch(nowProvider),
  }),
  { whileWatched: true },
);

export const uncollectedCaseCountProvider = shopQuery(
  'uncollectedCaseCount',
  0,
  async (read, viewer, { uncollectedDays, now }) => {
    const where = amongActive(viewer, { ...everyActiveCase, uncollectedDays }, now);
    return (await countCases(read, where)).count;
  },
  { follows: uncollectedSinceProvider },
);
