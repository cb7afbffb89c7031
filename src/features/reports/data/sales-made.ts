import { rowsInReach, within } from '#core/db/conditions.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { periodBounds } from '#core/time/period.ts';
import type { ReportFilters } from './report/filters.ts';

/** A condition on the sales `s`: those that this viewer's figures are made of. They belong to nobody's own repairs. */
export function countedSales(viewer: Viewer): Sql {
  return every(rowsInReach(viewer, 's'), viewer.seesRepairs !== 'all' && sql`0`);
}

/** A condition on the sales `s`: those of the days and the branch of a report, without what was voided. */
export function soldIn({ period, branchId }: ReportFilters, viewer: Viewer): Sql {
  return every(
    countedSales(viewer),
    sql`s.status = 'completed'`,
    within(periodBounds(period), sql`s.sold_at`),
    branchId && sql`s.branch_id = ${branchId}`,
  );
}

/** Sales have neither a technician nor a kind of device. */
export function withSales({ technicianId, categoryId }: ReportFilters, viewer: Viewer): boolean {
  return !technicianId && !categoryId && viewer.seesRepairs === 'all';
}
