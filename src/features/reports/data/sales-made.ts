import { inBranchesOf, liveRowsOf, within } from '#core/db/conditions.ts';
import { withoutSamples } from '#core/db/sample-rows.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { periodBounds } from '#core/time/period.ts';
import type { ReportFilters } from './report/filters.ts';
import type { ReportViewer } from './report/report.ts';

/** A condition on the sales `s`: those of the days and the branch of a report, without what was voided. */
export function soldIn({ period, branchId }: ReportFilters, viewer: ReportViewer): Sql {
  return every(
    liveRowsOf(viewer.tenantId, 's'),
    inBranchesOf(viewer, 's'),
    sql`s.status = 'completed'`,
    within(periodBounds(period), sql`s.sold_at`),
    withoutSamples(sql`s.customer_id`),
    branchId && sql`s.branch_id = ${branchId}`,
  );
}

/** Sales have neither a technician nor a kind of device, nor do they belong to anybody's own repairs. */
export function withSales({ technicianId, categoryId }: ReportFilters, viewer: ReportViewer): boolean {
  return !technicianId && !categoryId && viewer.seesRepairs === 'all';
}
