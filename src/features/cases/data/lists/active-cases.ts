import { openStatuses } from '#core/codes/cases.ts';
import type { Reader } from '#core/db/database.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { type CaseViewer, visibleTo } from '#core/shop/case-viewer.ts';
import { caseSearch } from '../case-search.ts';
import { type CaseSummary, readCases } from '../case-summary.ts';
import type { ActiveCaseFilter } from './active-case-view.ts';

const DAY = 86_400_000;

/** A condition on the repairs `c`: open, and what the filter asks for. */
export function isActive(viewer: CaseViewer, filter: ActiveCaseFilter, now: number): Sql {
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

/** Urgent repairs first, then those promised soonest. */
export function listActiveCases(read: Reader, where: Sql, limit: number): Promise<CaseSummary[]> {
  return readCases(
    read,
    sql`SELECT c.id FROM cases c WHERE ${where}
        ORDER BY c.priority = 'urgent' DESC, c.promised_at IS NULL, c.promised_at, c.received_at, c.id LIMIT ${limit}`,
  );
}
