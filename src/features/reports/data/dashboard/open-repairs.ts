import { openStatuses } from '#core/codes/cases.ts';
import { integer } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { countsFor, type DashboardViewer, figure } from './dashboard-viewer.ts';

/** How many repairs have each open status, in the order of the work. */
export const openRepairsProvider = figure(
  'openRepairs',
  (_, viewer) => (read) => countOpenRepairs(read, viewer),
);

export async function countOpenRepairs(read: Reader, viewer: DashboardViewer) {
  const counts = await read.all(
    sql`SELECT c.status, count(*) AS count FROM ${cases} c
        WHERE ${countsFor(viewer)} AND c.status IN ${openStatuses} GROUP BY c.status`,
    { ...pick(cases, 'status'), count: integer() },
  );
  return openStatuses.map((status) => ({
    status,
    count: counts.find((found) => found.status === status)?.count ?? 0,
  }));
}
