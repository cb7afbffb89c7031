/*
 * Counts repairs in work by technician and status, then gathers the rows of each technician into
 * one entry. The query starts from the repairs, so a technician who has none in these statuses
 * gets no entry.
 */
import { groupBy, sumOf } from '#core/data/group-by.ts';
import { integer, nullable, string } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { users } from '#core/db/tables/users.ts';
import { figureQuery } from '#core/shop/figure-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { countsFor } from '../counts-for.ts';
import { statusesInWork } from './repair-sets.ts';

/** The open repairs of a technician, or those without one. */
export interface Workload {
  readonly technicianId: string | null;
  readonly name: string | null;
  readonly total: number;
  /**
   * Holds every status of statusesInWork in that order, with 0 where there is none, so the counts
   * add up to total.
   */
  readonly byStatus: readonly { status: (typeof statusesInWork)[number]; count: number }[];
}

export const workloadProvider = figureQuery('workload', undefined, readWorkload);

/** The largest workload comes first. Among equal ones, repairs without a technician come last. */
export async function readWorkload(read: Reader, viewer: Viewer): Promise<Workload[]> {
  const counts = await read.all(
    sql`SELECT c.technician_id, u.name, c.status, count(*) AS count
        FROM ${cases} c LEFT JOIN ${users} u ON u.id = c.technician_id
        WHERE ${countsFor(viewer)} AND c.status IN ${statusesInWork} GROUP BY c.technician_id, c.status`,
    { ...pick(cases, 'technicianId', 'status'), name: nullable(string()), count: integer() },
  );
  // Repairs without a technician share one group key, and their null id is read back from the
  // first row. A group has at least one row, so own[0] exists.
  const workloads = [...groupBy(counts, ({ technicianId }) => technicianId ?? '').values()].map((own) => ({
    technicianId: own[0]!.technicianId,
    name: own[0]!.name,
    total: sumOf(own, ({ count }) => count),
    byStatus: statusesInWork.map((status) => ({
      status,
      count: own.find((found) => found.status === status)?.count ?? 0,
    })),
  }));
  // Totals of 3 without a technician, 3 for Karim and 5 for Amel come out as Amel, Karim, then
  // those without a technician. Names decide between technicians with equal totals.
  return workloads.sort(
    (a, b) =>
      b.total - a.total ||
      Number(a.technicianId === null) - Number(b.technicianId === null) ||
      ((a.name ?? '') < (b.name ?? '') ? -1 : 1),
  );
}
