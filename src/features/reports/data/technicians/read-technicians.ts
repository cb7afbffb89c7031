/*
 * Works out the figures of each technician for a period: deliveries, times, reopenings, open
 * repairs and, if the member may see them, amounts and commission. Independent queries run side by
 * side and give maps keyed by technician, with one shared key for repairs that have none. The
 * union of those keys decides who gets a row, and each row is then put together from the maps in
 * memory. Closed cycles feed the deliveries, times and amounts, while open repairs and reopenings
 * are counted in the database over spans of their own. Null stands for a figure that can't be
 * known, and undefined for one that is withheld.
 */
import { openStatuses } from '#core/codes/cases.ts';
import { compareTexts } from '#core/data/compare-texts.ts';
import { groupBy, sumOf } from '#core/data/group-by.ts';
import { integer } from '#core/db/column.ts';
import { liveRowsOf, notDeleted, within } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { cases } from '#core/db/tables/cases.ts';
import { users } from '#core/db/tables/users.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { DAY } from '#core/time/durations.ts';
import { periodBounds } from '#core/time/period.ts';
import type { ClosedCycle } from '../closed-cycles.ts';
import { countsFor } from '../counts-for.ts';
import { cycleBefore, endedWithin, outcomeOfCycle, technicianOfCycle, wasMeant } from '../current-cycle.ts';
import { hoursOf } from '../hours.ts';
import { readTechnicianNames } from '../names.ts';
import type { ReportFilters } from '../report/filters.ts';
import { percentageOf } from '../report/percentage.ts';
import type { ReportViewer } from '../report/report.ts';
import { listReportedCycles } from '../reported-cycles.ts';
import { cycleWithCategory, withCategory } from '../with-category.ts';
import { type CommissionBasis, commissionBaseOf, commissionBasisSetting } from './commission.ts';
import { repairTime } from './repair-time.ts';

export interface Technicians {
  readonly technicians: readonly TechnicianFigures[];
  /** Undefined if the member may not see commissions. */
  readonly commissionBasis: CommissionBasis | undefined;
}

export interface TechnicianFigures {
  /** Null for repairs without a technician. */
  readonly name: string | null;
  /**
   * Cycles that ended in the period with a delivery. Other outcomes are not counted here.
   */
  readonly delivered: number;
  /** The number of devices that they repaired. */
  readonly items: number;
  /** In hours. */
  readonly repairTime: number | null;
  /**
   * The same without the time spent waiting for parts.
   */
  readonly repairTimeNet: number | null;
  /**
   * The mean from opening to closing in days, with one decimal: 36 hours give 1.5.
   */
  readonly totalDays: number | null;
  /** The share of repairs delivered in the last three months that were reopened because the fault was not fixed. */
  readonly reopenRate: number | null;
  /** The number of open repairs now. */
  readonly workload: number;
  /** Amounts are undefined if the member may not see the shop's revenue. */
  readonly billed: number | undefined;
  /**
   * Adds up the accepted devices of delivered repairs, while the billed amount covers all closed
   * cycles, whatever their outcome.
   */
  readonly labor: number | undefined;
  /**
   * In basis points, so 12.5 percent is 1250. Null if no rate is set for the technician.
   */
  readonly commissionRate: number | null | undefined;
  /**
   * Null if there is no rate, or if the profit of even one delivered repair is unknown.
   */
  readonly commission: number | null | undefined;
}

/** The work of each technician in the period, the most productive first. */
export async function readTechnicians(
  read: Reader,
  viewer: ReportViewer,
  filters: ReportFilters,
): Promise<Technicians> {
  // Decides before the queries start, so that the rates are not even read for a member who may not
  // see them.
  const seesMoney = viewer.may.has('reports.financial');
  // Requested together, so that the database can work on the next query while the page reads a result.
  const [{ cycles, times }, workloads, { delivered: recent, cameBack }, nameOf, settings, rates] =
    await Promise.all([
      listCyclesWithTimes(read, viewer, filters),
      countOpenRepairs(read, viewer, filters),
      countRepeats(read, viewer, filters),
      readTechnicianNames(read, viewer),
      readTenantSettings(read, viewer.tenantId),
      seesMoney ? readCommissionRates(read, viewer) : new Map<string, number | null>(),
    ]);
  const basis = commissionBasisSetting.of(settings);
  // A commission on the profit would reveal the cost of parts.
  const seesCommission = seesMoney && (basis !== 'profit' || viewer.seesCosts);

  const byTechnician = groupBy(cycles, ({ technicianId }) => technicianId ?? nobody);
  // Taken from all four maps, so a technician who delivered nothing in the period still gets a row
  // for open repairs, recent deliveries or reopenings.
  const known = new Set(
    [byTechnician, recent, cameBack, workloads].flatMap((figures) => [...figures.keys()]),
  );
  // The counts of open repairs and reopenings cover all technicians, so the filter has to be
  // applied to the joined keys. A chosen technician without any figures gets no row.
  const shown = [...known].filter((id) => filters.technicianId === undefined || id === filters.technicianId);
  const technicians = shown.map((id): TechnicianFigures => {
    const own = byTechnician.get(id) ?? [];
    const delivered = own.filter(({ outcome }) => outcome === 'delivered');
    const repaired = delivered
      .flatMap((cycle) => cycle.devices)
      .filter(({ decision }) => decision === 'accepted');
    // Repairs without a recorded start or end drop out here, so the mean is taken over the others
    // and is not pulled down by zeros.
    const worked = delivered.flatMap((cycle) => times.get(cycle.id) ?? []);
    const rate = rates.get(id) ?? null;
    const bases = delivered.map((cycle) => commissionBaseOf(cycle, basis));
    // The test for null has to come before the sum, because Number turns null into 0 and would
    // pass off an incomplete sum as the full commission.
    const commission = rate === null || bases.includes(null) ? null : shareOf(sumOf(bases, Number), rate);
    const days = meanOf(delivered.map(({ openedAt, closedAt }) => (closedAt - openedAt) / DAY));
    return {
      name: nameOf(id || null),
      delivered: delivered.length,
      items: repaired.length,
      repairTime: hoursOrNull(meanOf(worked.map(({ whole }) => whole))),
      repairTimeNet: hoursOrNull(meanOf(worked.map(({ whole, waiting }) => whole - waiting))),
      totalDays: days && Math.round(days * 10) / 10,
      reopenRate: percentageOf(cameBack.get(id) ?? 0, recent.get(id) ?? 0),
      workload: workloads.get(id) ?? 0,
      ...(seesMoney
        ? {
            billed: sumOf(own, ({ devices }) => sumOf(devices, ({ billedShare }) => billedShare)),
            labor: sumOf(repaired, ({ laborEarned }) => laborEarned),
            commissionRate: rate,
            commission: seesCommission ? commission : undefined,
          }
        : { billed: undefined, labor: undefined, commissionRate: undefined, commission: undefined }),
    };
  });
  // Most deliveries come first, then most open repairs. Among equals the row without a technician
  // goes last, and the others go by name. Sorting in place is fine, as the array was made just
  // above.
  return {
    technicians: technicians.sort(
      (a, b) =>
        b.delivered - a.delivered ||
        b.workload - a.workload ||
        Number(a.name === null) - Number(b.name === null) ||
        compareTexts(a.name ?? '', b.name ?? ''),
    ),
    commissionBasis: seesCommission ? basis : undefined,
  };
}

/** The key for repairs without a technician. */
const nobody = '';

/**
 * The times need the ids of the cycles, so these two reads run one after the other. Together they
 * form one promise that runs alongside the other queries.
 */
async function listCyclesWithTimes(read: Reader, viewer: ReportViewer, filters: ReportFilters) {
  const cycles = await listCycles(read, viewer, filters);
  return { cycles, times: await readRepairTimes(read, cycles) };
}

/** The closed cycles with the devices that match the report's filter. Cycles without such a device are left out. */
async function listCycles(
  read: Reader,
  viewer: ReportViewer,
  filters: ReportFilters,
): Promise<ClosedCycle[]> {
  const cycles = await listReportedCycles(read, viewer, filters);
  const { categoryId } = filters;
  if (categoryId === undefined) return cycles;
  // Each cycle is copied with fewer devices, so that the items and amounts of a mixed repair count
  // just the chosen category. The times still belong to the whole repair.
  return cycles
    .map((cycle) => ({
      ...cycle,
      devices: cycle.devices.filter(({ deviceCategoryId }) => deviceCategoryId === categoryId),
    }))
    .filter(({ devices }) => devices.length > 0);
}

/**
 * Gives the times per cycle id. The rows are sorted by time within a cycle because repairTime
 * depends on that order, and the id settles moves at the same moment. A cycle without history has
 * no entry, and one without a start or end has an undefined one.
 */
async function readRepairTimes(read: Reader, cycles: readonly ClosedCycle[]) {
  // One JSON array carries all ids, so the query has the same form for any number of cycles, and
  // an empty list matches nothing.
  const ids = JSON.stringify(cycles.map(({ id }) => id));
  const moves = await read.all(
    sql`SELECT case_cycle_id, to_status AS "to", occurred_at AS at FROM ${caseStatusHistory}
        WHERE case_cycle_id IN (SELECT value FROM json_each(${ids})) AND ${notDeleted()}
        ORDER BY case_cycle_id, occurred_at, id`,
    {
      ...pick(caseStatusHistory, 'caseCycleId'),
      to: caseStatusHistory.columns.toStatus,
      at: caseStatusHistory.columns.occurredAt,
    },
  );
  const byCycle = groupBy(moves, ({ caseCycleId }) => caseCycleId);
  return new Map([...byCycle].map(([id, own]) => [id, repairTime(own)]));
}

/**
 * Takes no period, as the count is about the present. A repair counts for the technician set on
 * the case itself, and not for one of an earlier cycle.
 */
function countOpenRepairs(
  read: Reader,
  viewer: ReportViewer,
  { branchId, categoryId }: ReportFilters,
): Promise<Map<string, number>> {
  const where = every(
    countsFor(viewer),
    sql`c.status IN ${openStatuses}`,
    branchId && sql`c.branch_id = ${branchId}`,
    categoryId && withCategory(categoryId),
  );
  return countBy(read, sql`c.technician_id`, sql`${cases} c WHERE ${where}`);
}

/**
 * Counted back from the end of the period. For a period of 30 days the deliveries thus begin 60
 * days before it does.
 */
const REPEAT_BASE = 90 * DAY;

/**
 * Counts deliveries in the last three months of the period, and repairs that were reopened in the period because the
 * fault was not fixed. A reopening counts for the technician who had repaired the device.
 */
async function countRepeats(
  read: Reader,
  viewer: ReportViewer,
  { period, branchId, categoryId }: ReportFilters,
): Promise<{ delivered: Map<string, number>; cameBack: Map<string, number> }> {
  const { start, end } = periodBounds(period);
  const where = every(
    liveRowsOf(viewer.tenantId, 'y'),
    countsFor(viewer),
    branchId && sql`c.branch_id = ${branchId}`,
    categoryId && cycleWithCategory(categoryId),
  );
  // Both counts start from this join and share the conditions above, so the aliases y for the
  // cycle and c for its case must stay as they are.
  const cycles = sql`${caseCycles} y JOIN ${cases} c ON c.id = y.case_id`;
  // In the second count y is the new cycle and before is the one that it follows in the same case,
  // whose technician gets the reopening. The new cycle is dated by its opening within the period,
  // while deliveries are dated by their end within the 90 days.
  return {
    delivered: await countBy(
      read,
      technicianOfCycle,
      sql`${cycles} WHERE ${where} AND ${outcomeOfCycle} = 'delivered'
        AND ${endedWithin({ start: end - REPEAT_BASE, end })}`,
    ),
    cameBack: await countBy(
      read,
      sql`before.technician_id`,
      sql`${cycles} JOIN ${caseCycles} before ON before.case_id = y.case_id AND before.number = ${cycleBefore}
        WHERE ${where} AND ${notDeleted('before')} AND before.outcome = 'delivered'
          AND y.reason IN ('repair_failed', 'same_problem') AND ${within({ start, end }, sql`y.opened_at`)}
          AND ${wasMeant}`,
    ),
  };
}

/**
 * Expects a from clause that may already hold its conditions, since the grouping is put right
 * after it. Rows without a technician form one group, which gets the shared key. Technicians with
 * a count of zero are absent, so callers fall back to 0.
 */
async function countBy(read: Reader, technician: Sql, from: Sql): Promise<Map<string, number>> {
  const counts = await read.all(
    sql`SELECT ${technician} AS technician_id, count(*) AS count FROM ${from} GROUP BY 1`,
    { ...pick(cases, 'technicianId'), count: integer() },
  );
  return new Map(counts.map(({ technicianId, count }) => [technicianId ?? nobody, count]));
}

/** In basis points. */
async function readCommissionRates(read: Reader, { tenantId }: ReportViewer) {
  const rows = await read.all(
    sql`SELECT id, commission_percent FROM ${users} WHERE tenant_id = ${tenantId}`,
    pick(users, 'id', 'commissionPercent'),
  );
  // Rounding gives whole basis points, as 1.1 * 100 is 110.00000000000001 in floating point. A
  // missing rate stays null and is not the same as a rate of 0.
  return new Map(
    rows.map(({ id, commissionPercent }) => [
      id,
      commissionPercent === null ? null : Math.round(commissionPercent * 100),
    ]),
  );
}

/**
 * Rounds the size and then puts the sign back, so a credit mirrors a charge. At 1000 basis points
 * 25 gives 3 and -25 gives -3, where Math.round alone would turn -2.5 into -2.
 */
function shareOf(amount: number, basisPoints: number): number {
  return Math.sign(amount) * Math.round((Math.abs(amount) * basisPoints) / 10_000);
}

/**
 * Null for an empty list, where the division would give NaN.
 */
function meanOf(values: readonly number[]): number | null {
  return values.length === 0 ? null : sumOf(values) / values.length;
}

/**
 * Keeps an unknown time apart from a time of zero.
 */
const hoursOrNull = (length: number | null) => (length === null ? null : hoursOf(length));
