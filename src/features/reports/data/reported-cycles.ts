/*
 * Narrows the closed cycles to the filters of one report: period and branch become a database
 * condition, while the technician is compared on the cycles that come back.
 */
import type { Reader } from '#core/db/database.ts';
import { every, sql } from '#core/db/sql.ts';
import { periodBounds } from '#core/time/period.ts';
import { type ClosedCycle, listClosedCycles } from './closed-cycles.ts';
import { endedWithin } from './current-cycle.ts';
import type { ReportFilters } from './report/filters.ts';
import type { ReportViewer } from './report/report.ts';

/** The repairs that ended in the period of a report, limited to its branch and technician. */
export async function listReportedCycles(
  read: Reader,
  viewer: ReportViewer,
  { period, branchId, technicianId }: ReportFilters,
): Promise<ClosedCycle[]> {
  const where = every(endedWithin(periodBounds(period)), branchId && sql`c.branch_id = ${branchId}`);
  const cycles = await listClosedCycles(read, viewer, where);
  // A cycle without a technician passes only while no technician is chosen.
  return cycles.filter((cycle) => technicianId === undefined || cycle.technicianId === technicianId);
}
