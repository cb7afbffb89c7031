import { closedStatuses, openStatuses } from '#core/codes/cases.ts';
import { integer } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { caseSearch } from '../case-search.ts';
import { type CaseSummary, readCases } from '../case-summary.ts';
import { type CaseViewer, visibleTo } from '../case-viewer.ts';
import type { ActiveCaseFilter } from './active-case-view.ts';

const DAY = 86_400_000;

/** The open repairs that pass the filter: urgent ones first, then those promised soonest. */
export function listActiveCases(
  read: Reader,
  viewer: CaseViewer,
  filter: ActiveCaseFilter,
  { now, limit }: { now: number; limit: number },
): Promise<CaseSummary[]> {
  return readCases(
    read,
    sql`SELECT c.id FROM cases c WHERE ${passes(viewer, filter, now)}
        ORDER BY c.priority = 'urgent' DESC, c.promised_at IS NULL, c.promised_at, c.received_at, c.id LIMIT ${limit}`,
  );
}

export async function countActiveCases(
  read: Reader,
  viewer: CaseViewer,
  filter: ActiveCaseFilter,
  now: number,
): Promise<number> {
  const row = await read.first(sql`SELECT count(*) AS n FROM cases c WHERE ${passes(viewer, filter, now)}`, {
    n: integer(),
  });
  return row?.n ?? 0;
}

/** Repairs that are over, the last first. Until the server knows of it, a repair ended when it got its status. */
export function listClosedCases(
  read: Reader,
  viewer: CaseViewer,
  search: string,
  limit = 200,
): Promise<CaseSummary[]> {
  const conditions = every(sql`c.status IN ${closedStatuses}`, visibleTo(viewer), caseSearch(search));
  return readCases(
    read,
    sql`SELECT c.id FROM cases c WHERE ${conditions}
        ORDER BY COALESCE(c.closed_at, c.status_changed_at) DESC, c.id DESC LIMIT ${limit}`,
  );
}

function passes(viewer: CaseViewer, filter: ActiveCaseFilter, now: number): Sql {
  const chosen = openStatuses.filter((status) => filter.statuses.has(status));
  const { uncollectedDays } = filter;
  return every(
    visibleTo(viewer),
    sql`c.status IN ${chosen.length > 0 ? chosen : openStatuses}`,
    filter.mine && sql`c.technician_id = ${viewer.userId}`,
    filter.urgent && sql`c.priority = 'urgent'`,
    filter.withBalance && sql`c.balance > 0`,
    filter.overdue && sql`c.promised_at < ${now} AND c.status NOT IN ('ready_for_pickup', 'quote_refused')`,
    uncollectedDays !== undefined &&
      sql`c.status = 'ready_for_pickup' AND c.ready_at < ${now - uncollectedDays * DAY}`,
    caseSearch(filter.search),
  );
}
