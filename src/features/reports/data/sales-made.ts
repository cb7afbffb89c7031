import { rowsInReach, within } from '#core/db/conditions.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { periodBounds } from '#core/time/period.ts';
import type { ReportFilters } from './report/filters.ts';

/**
 * A condition on the sales `s`: those that count in the figures of this member. Members who only see their own repairs
 * get none.
 */
export function countedSales(viewer: Viewer): Sql {
  return every(rowsInReach(viewer, 's'), viewer.seesRepairs !== 'all' && sql`0`);
}

/** A condition on the sales `s`: those in the period and branch of a report, without voided ones. */
export function soldIn({ period, branchId }: ReportFilters, viewer: Viewer): Sql {
  return every(
    countedSales(viewer),
    sql`s.status = 'completed'`,
    within(periodBounds(period), sql`s.sold_at`),
    branchId && sql`s.branch_id = ${branchId}`,
  );
}

/** Whether a report includes sales. They have no technician and no kind of device, so such filters exclude them. */
export function withSales({ technicianId, categoryId }: ReportFilters, viewer: Viewer): boolean {
  return !technicianId && !categoryId && viewer.seesRepairs === 'all';
}
