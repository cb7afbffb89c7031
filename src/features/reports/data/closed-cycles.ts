import { shownReferenceIn } from '#core/codes/case-reference.ts';
import { groupBy, sumIfKnown } from '#core/data/group-by.ts';
import { money, nullable, uuid } from '#core/db/column.ts';
import { liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { every, namesOf, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { parts } from '#core/db/tables/parts.ts';
import { spreadProportionally } from '#core/money/spread-proportionally.ts';
import { taxOf } from '#core/money/tax.ts';
import { readVisitBill } from '#core/money/visit-bill.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { countsFor } from './counts-for.ts';
import { endOfCycle, outcomeOfCycle, technicianOfCycle } from './current-cycle.ts';

/** One finished visit of a repair, from its intake or reopening until the devices were returned. */
export interface ClosedCycle {
  readonly id: string;
  readonly caseId: string;
  readonly reference: string;
  readonly openedAt: number;
  readonly closedAt: number;
  readonly outcome: 'delivered' | 'returned_unrepaired';
  readonly isWarranty: boolean;
  readonly technicianId: string | null;
  readonly billed: number;
  /** The cost of its devices. Null if the cost of a part is unknown. */
  readonly cost: number | null;
  readonly devices: readonly ClosedDevice[];
}

const deviceFields = pick(
  caseItems,
  'id',
  'caseCycleId',
  'labelCode',
  'deviceCategoryId',
  'decision',
  'laborPrice',
  'laborFree',
  'externalCost',
  'agreedPrice',
  'partsTotal',
  'partsCost',
  'actualPrice',
  'costTotal',
  'billableAmount',
  'taxRateBp',
  'taxAmount',
);

/** The costs of a device are null if that of a part is unknown. */
interface ClosedDevice extends Shaped<typeof deviceFields> {
  /** This device's share of the amount that was billed for the cycle, with its tax. */
  readonly billedShare: number;
  /** The same without the tax, which the shop only passes on. */
  readonly earned: number;
  /** The prices of its parts and of the work, without tax. */
  readonly partsEarned: number;
  readonly laborEarned: number;
}

const fields = pick(caseCycles, 'id', 'caseId', 'number', 'openedAt', 'isWarranty', 'bill');
const outcomes = ['delivered', 'returned_unrepaired'];

/**
 * The cycles that ended with the devices being returned, in the order in which they ended. `where` is a condition on
 * the cycles `y` and their repairs `c`.
 *
 *     listClosedCycles(read, viewer, endedWithin(periodBounds(period)))
 */
export async function listClosedCycles(read: Reader, viewer: Viewer, where: Sql): Promise<ClosedCycle[]> {
  const { tenantId } = viewer;
  const cycles = await read.all(
    sql`SELECT ${namesOf(fields, 'y')}, ${endOfCycle} AS closed_at, ${outcomeOfCycle} AS outcome, ${shownReferenceIn(sql`y.number`)} AS reference,
          ${technicianOfCycle} AS technician_id, c.prices_include_tax,
          CASE WHEN y.number = c.current_cycle THEN c.billed_total - (
              SELECT COALESCE(sum(e.billed_total), 0) FROM ${caseCycles} e
              WHERE e.case_id = c.id AND e.number < y.number AND ${notDeleted('e')})
            ELSE y.billed_total END AS billed
        FROM ${caseCycles} y JOIN ${cases} c ON c.id = y.case_id
        WHERE ${liveRowsOf(tenantId, 'y')} AND ${outcomeOfCycle} IN ${outcomes} AND ${endOfCycle} IS NOT NULL
          AND ${every(countsFor(viewer), where)}
        ORDER BY closed_at, y.id`,
    {
      ...fields,
      ...pick(cases, 'reference', 'pricesIncludeTax'),
      closedAt: caseCycles.columns.openedAt,
      outcome: caseCycles.columns.outcome,
      technicianId: nullable(uuid()),
      billed: money(),
    },
  );
  const devices = await devicesOf(read, cycles, await devicesOfUnknownCost(read, tenantId));
  return cycles.map(({ number: _, bill, pricesIncludeTax, ...cycle }) => {
    const own = devices.get(cycle.id) ?? [];
    const isIncluded = readVisitBill(bill)?.terms.pricesIncludeTax ?? pricesIncludeTax ?? true;
    const shares = sharesOf(
      cycle.billed,
      own.map(({ billableAmount }) => billableAmount),
    );
    return {
      ...cycle,
      outcome: cycle.outcome as ClosedCycle['outcome'],
      cost: sumIfKnown(own, ({ costTotal }) => costTotal),
      devices: own.map((device, index) => {
        const { taxAmount, taxRateBp, partsTotal, laborPrice, laborFree } = device;
        const withoutTax = (price: number) =>
          isIncluded && taxAmount !== 0 ? price - taxOf(price, taxRateBp ?? 0, true) : price;
        return {
          ...device,
          billedShare: shares[index]!,
          earned: shares[index]! - taxAmount,
          partsEarned: withoutTax(partsTotal),
          laborEarned: laborFree ? 0 : withoutTax(laborPrice),
        };
      }),
    };
  });
}

async function devicesOf(read: Reader, cycles: readonly { id: string }[], unpriced: ReadonlySet<string>) {
  const ids = JSON.stringify(cycles.map(({ id }) => id));
  const devices = await read.all(
    sql`SELECT ${namesOf(deviceFields, 'i')} FROM ${caseItems} i WHERE case_cycle_id IN (SELECT value FROM json_each(${ids})) AND ${notDeleted()}
        ORDER BY item_index`,
    deviceFields,
  );
  const known = devices.map((device) =>
    unpriced.has(device.id) ? { ...device, partsCost: null, costTotal: null } : device,
  );
  return groupBy(known, ({ caseCycleId }) => caseCycleId);
}

/** Devices with a part that has no cost yet. For parts without counted stock, a cost of 0 is normal. */
async function devicesOfUnknownCost(read: Reader, tenantId: string): Promise<ReadonlySet<string>> {
  const rows = await read.all(
    sql`SELECT DISTINCT l.case_item_id FROM ${parts} p JOIN ${caseParts} l ON l.part_id = p.id
        WHERE ${liveRowsOf(tenantId, 'p')} AND p.track_stock AND p.buy_price IS NULL AND p.avg_cost IS NULL
          AND ${notDeleted('l')} AND l.state = 'used' AND coalesce(l.buy_price, 0) = 0`,
    pick(caseParts, 'caseItemId'),
  );
  return new Set(rows.map(({ caseItemId }) => caseItemId));
}

/**
 * Divides an amount in proportion to the weights, without losing a centime. If all weights are 0, the first device gets
 * everything.
 */
export function sharesOf(billed: number, weights: readonly number[]): number[] {
  const positive = weights.map((weight) => Math.max(0, weight));
  if (positive.every((weight) => weight === 0)) return weights.map((_, index) => (index === 0 ? billed : 0));
  const shares = spreadProportionally(Math.abs(billed), positive);
  return billed < 0 ? shares.map((share) => -share) : shares;
}
