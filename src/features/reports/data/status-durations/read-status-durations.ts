/*
 * Measures how long repairs stayed in each open status, using the history of their status changes.
 * The query pairs every change with the one before it in the same cycle: the earlier tells the
 * status and when it began, the later when it ended. The rows arrive sorted by length, are grouped
 * by status and reduced to a count, an average and two percentiles. `percentile` relies on that
 * order and on a list that is not empty.
 */
import { type CaseStatus, openStatuses } from '#core/codes/cases.ts';
import { groupBy, sumOf } from '#core/data/group-by.ts';
import { integer } from '#core/db/column.ts';
import { liveRowsOf, within } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { every, sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { cases } from '#core/db/tables/cases.ts';
import { periodBounds } from '#core/time/period.ts';
import { countsFor } from '../counts-for.ts';
import { technicianOfCycle } from '../current-cycle.ts';
import { hoursOf } from '../hours.ts';
import type { ReportFilters } from '../report/filters.ts';
import type { ReportViewer } from '../report/report.ts';
import { withCategory } from '../with-category.ts';

/** How long repairs stay in a status, in hours. */
export interface StatusDuration {
  readonly status: CaseStatus;
  /** How often repairs left this status in the period. */
  readonly stays: number;
  readonly average: number;
  readonly median: number;
  /** Nine out of ten were shorter than this. */
  readonly p90: number;
}

/** All open statuses that repairs left in the period, in the order of the work. */
export async function readStatusDurations(
  read: Reader,
  viewer: ReportViewer,
  { period, branchId, technicianId, categoryId }: ReportFilters,
): Promise<StatusDuration[]> {
  const days = periodBounds(period);
  // Takes whole cycles with a change in the period, because `lag` sees only rows that pass the
  // inner WHERE: a status entered in January and left in February would otherwise lose its start.
  // The outer WHERE then keeps the stays that ended in the period. The first change of a cycle has
  // no predecessor, so its status is null and it drops out. `h.id` settles the order of changes at
  // the same moment.
  const left = await read.all(
    sql`WITH moves AS (
          SELECT h.occurred_at AS left_at, lag(h.to_status) OVER visit AS status,
            lag(h.occurred_at) OVER visit AS entered_at
          FROM ${caseStatusHistory} h
          JOIN ${cases} c ON c.id = h.case_id
          JOIN ${caseCycles} y ON y.id = h.case_cycle_id
          WHERE ${every(
            liveRowsOf(viewer.tenantId, 'h'),
            countsFor(viewer),
            sql`h.case_cycle_id IN (
              SELECT case_cycle_id FROM ${caseStatusHistory} WHERE ${within(days, sql`occurred_at`)})`,
            branchId && sql`c.branch_id = ${branchId}`,
            technicianId && sql`coalesce(${technicianOfCycle}, c.technician_id) = ${technicianId}`,
            categoryId && withCategory(categoryId),
          )}
          WINDOW visit AS (PARTITION BY h.case_cycle_id ORDER BY h.occurred_at, h.id))
        SELECT status, left_at - entered_at AS length FROM moves
        WHERE status IN ${openStatuses} AND ${within(days, sql`left_at`)} ORDER BY length`,
    { status: caseStatusHistory.columns.toStatus, length: integer() },
  );
  const stays = groupBy(left, ({ status }) => status);
  return openStatuses.flatMap((status) => {
    const lengths = stays.get(status)?.map(({ length }) => length);
    // Statuses that nobody left are omitted, which also avoids a division by 0 below.
    if (!lengths) return [];
    return {
      status,
      stays: lengths.length,
      average: hoursOf(sumOf(lengths) / lengths.length),
      median: hoursOf(percentile(lengths, 0.5)),
      p90: hoursOf(percentile(lengths, 0.9)),
    };
  });
}

/** The value below which this share of the sorted values lies, interpolated between two values if necessary. */
export function percentile(values: readonly number[], share: number): number {
  // For 1, 2, 3, 10 and a share of 0.9 the place is 0.9 * 3 = 2.7, so the result is 3 + 0.7 * (10
  // - 3) = 7.9.
  const place = share * (values.length - 1);
  const below = values[Math.floor(place)]!;
  // If the place is a whole number, both are the same entry and nothing is added.
  const above = values[Math.ceil(place)]!;
  return below + (place % 1) * (above - below);
}
