import { type CaseStatus, closedStatuses } from '#core/codes/cases.ts';
import type { Reader } from '#core/db/database.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { filteredList, type ListFilter } from '#core/shop/filtered-list.ts';
import { type Viewer, viewerProvider, visibleTo } from '#core/shop/viewer.ts';
import { caseSearch, meantCase, statusAmong } from '../case-search.ts';
import { type CaseSummary, countCases, readCases } from '../case-summary.ts';

export interface ClosedCaseFilter extends ListFilter {
  /** Undefined shows repairs however they ended. */
  readonly outcome: CaseStatus | undefined;
}

export const everyClosedCase: ClosedCaseFilter = { search: '', outcome: undefined };

/** A condition on the repairs `c`: they are closed and match the filter. */
export function amongClosed(viewer: Viewer, { search, outcome }: ClosedCaseFilter): Sql {
  return every(
    visibleTo(viewer),
    statusAmong(outcome ? [outcome] : closedStatuses, search),
    caseSearch(search),
  );
}

/**
 * The repairs that were closed last come first. `closed_at` comes from the server; until then the last move counts.
 */
export function listClosedCases(read: Reader, where: Sql, limit: number): Promise<CaseSummary[]> {
  return readCases(
    read,
    sql`SELECT c.id FROM ${cases} c WHERE ${where}
        ORDER BY COALESCE(c.closed_at, c.status_changed_at) DESC, c.id DESC LIMIT ${limit}`,
  );
}

export const closedCases = filteredList('closedCases', {
  owner: viewerProvider,
  unfiltered: everyClosedCase,
  where: amongClosed,
  rows: listClosedCases,
  meant: meantCase,
  totals: countCases,
});
