/*
 * One grouped query counts the viewer's repairs by status, and the rows are then laid out along
 * openStatuses.
 */
import { openStatuses } from '#core/codes/cases.ts';
import { integer } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { figureQuery } from '#core/shop/figure-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { countsFor } from '../counts-for.ts';

/** The number of repairs in each open status, in the order of the work. */
export const openRepairsProvider = figureQuery('openRepairs', undefined, countOpenRepairs);

export async function countOpenRepairs(read: Reader, viewer: Viewer) {
  const counts = await read.all(
    sql`SELECT c.status, count(*) AS count FROM ${cases} c
        WHERE ${countsFor(viewer)} AND c.status IN ${openStatuses} GROUP BY c.status`,
    { ...pick(cases, 'status'), count: integer() },
  );
  // GROUP BY gives no row for a status without repairs and promises no order. The list is
  // therefore built from openStatuses, and a status that was not found gets 0.
  return openStatuses.map((status) => ({
    status,
    count: counts.find((found) => found.status === status)?.count ?? 0,
  }));
}
