import { sumIfKnown, sumOf } from '#core/data/group-by.ts';
import { boolean, integer, money } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { sales } from '#core/db/tables/sales.ts';
import type { Text } from '#core/l10n/text.ts';
import { withUnknownCost } from '#features/sales/data/index.ts';
import type { ClosedCycle } from '../closed-cycles.ts';
import { readCategoryNames } from '../names.ts';
import type { ReportFilters } from '../report/filters.ts';
import { percentageOf } from '../report/percentage.ts';
import type { ReportViewer } from '../report/report.ts';
import { listReportedCycles } from '../reported-cycles.ts';
import { soldIn, withSales } from '../sales-made.ts';
import { totalsBy } from '../totals-by.ts';

export interface Margins {
  readonly total: Margin;
  /** By kind of device, the largest billed amount first. */
  readonly byCategory: readonly (Margin & { readonly name: Text | null })[];
  /** Sales at the counter. Undefined if the report's filters exclude them. */
  readonly sales: SalesMargin | undefined;
}

/** The profit on repaired devices. Costs are null if the cost of a part is unknown. All but `billed` is without tax. */
export interface Margin {
  readonly items: number;
  readonly billed: number;
  /** Undefined if the shop charged none. */
  readonly tax: number | undefined;
  readonly partsSales: number;
  readonly partsCost: number | null;
  readonly partsMargin: number | null;
  /** Everything that was billed except for parts. */
  readonly labor: number;
  readonly externalCosts: number;
  readonly margin: number | null;
  readonly marginPercent: number | null;
}

/** The profit on sales. Costs are null if the cost of a sold part is unknown. */
export interface SalesMargin {
  readonly count: number;
  readonly billed: number;
  readonly cost: number | null;
  readonly margin: number | null;
  readonly marginPercent: number | null;
}

/** The profit on repairs that were delivered in the period, and on sales. */
export async function readMargin(
  read: Reader,
  viewer: ReportViewer,
  filters: ReportFilters,
): Promise<Margins> {
  const { categoryId } = filters;
  const cycles = await listReportedCycles(read, viewer, filters);
  const devices = cycles
    .filter(({ outcome }) => outcome === 'delivered')
    .flatMap((cycle) => cycle.devices)
    .filter(({ decision }) => decision === 'accepted')
    .filter(({ deviceCategoryId }) => categoryId === undefined || deviceCategoryId === categoryId);
  return {
    total: sumUp(devices),
    byCategory: totalsBy(devices, ({ deviceCategoryId }) => deviceCategoryId, sumUp, {
      named: await readCategoryNames(read, viewer),
      largest: ['billed'],
    }),
    sales: withSales(filters, viewer) ? await readSalesMargin(read, viewer, filters) : undefined,
  };
}

type Device = ClosedCycle['devices'][number];

function sumUp(devices: readonly Device[]): Margin {
  const billed = sumOf(devices, ({ billedShare }) => billedShare);
  const earned = sumOf(devices, (device) => device.earned);
  const partsSales = sumOf(devices, ({ partsEarned }) => partsEarned);
  const externalCosts = sumOf(devices, ({ externalCost }) => externalCost);
  const partsCost = sumIfKnown(devices, (device) => device.partsCost);
  const margin = partsCost === null ? null : earned - partsCost - externalCosts;
  return {
    items: devices.length,
    billed,
    tax: billed - earned || undefined,
    partsSales,
    partsCost,
    partsMargin: partsCost === null ? null : partsSales - partsCost,
    labor: earned - partsSales,
    externalCosts,
    margin,
    marginPercent: margin === null ? null : percentageOf(margin, earned),
  };
}

async function readSalesMargin(
  read: Reader,
  viewer: ReportViewer,
  filters: ReportFilters,
): Promise<SalesMargin> {
  const sums = await read.first(
    sql`SELECT count(*) AS count, coalesce(sum(s.total), 0) AS billed, coalesce(sum(s.cost_total), 0) AS cost,
          coalesce(sum(s.margin), 0) AS margin, coalesce(max(${withUnknownCost}), 0) AS lacks_cost
        FROM ${sales} s WHERE ${soldIn(filters, viewer)}`,
    { count: integer(), billed: money(), cost: money(), margin: money(), lacksCost: boolean() },
  );
  const { count, billed, cost, margin, lacksCost: isUnknown } = sums!;
  if (isUnknown) return { count, billed, cost: null, margin: null, marginPercent: null };
  return { count, billed, cost, margin, marginPercent: percentageOf(margin, billed) };
}
