/*
 * Reads each part whose stock is tracked together with sums over its movements, as the raw figures
 * for the stock report. One query adds up the movements per part and joins them to the parts, then
 * plain code works out the quantities and costs that depend on the chosen branch and on what the
 * member may see. Stock levels come from the quantities stored on the part, and the movements tell
 * how far those have shifted since the start and the end of the period. The same filters must
 * therefore apply to both sides, or the two can't be subtracted from each other.
 */
import { sumOf } from '#core/data/group-by.ts';
import { readObject } from '#core/data/json.ts';
import { wholeOf } from '#core/data/json-values.ts';
import { integer, money, nullable, timestamp } from '#core/db/column.ts';
import { liveRowsOf, rowsInReach, within } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { every, namesOf, sql } from '#core/db/sql.ts';
import { standingMovements } from '#core/db/standing-movements.ts';
import { sumIfKnown } from '#core/db/sum-if-known.ts';
import { pick } from '#core/db/table.ts';
import { parts } from '#core/db/tables/parts.ts';
import { periodBounds } from '#core/time/period.ts';
import { availableQty, readUnitCosts } from '#features/parts/data/index.ts';
import type { ReportFilters } from '../report/filters.ts';
import type { ReportViewer } from '../report/report.ts';

/** A part with its stock and its movements in the period, for the whole shop or one branch. */
export interface StockedPart {
  readonly id: string;
  readonly name: string;
  readonly sku: string | null;
  readonly partCategoryId: string | null;
  /**
   * Inactive parts are listed too, so a caller that wants to leave them out has to test this.
   */
  readonly isActive: boolean;
  readonly alertThreshold: number;
  readonly sellPrice: number;
  readonly qty: number;
  /** The pieces in branches where the member works. Movements elsewhere are not known. */
  readonly qtyInReach: number;
  /** The pieces that are not reserved for a repair. */
  readonly available: number;
  /** The total cost of these pieces. Null if it is unknown, and undefined if the member may not see it. */
  readonly cost: number | null | undefined;
  /**
   * For one branch this is its latest movement that counts, and otherwise the date stored on the
   * part.
   */
  readonly lastMovementAt: number | null;
  /** Pieces used in repairs, less those that were returned. */
  readonly used: number;
  /**
   * Follows the same rule as the cost: null is unknown, undefined is hidden from the member.
   */
  readonly usedCost: number | null | undefined;
  /** Pieces sold at the counter. */
  readonly sold: number;
  /**
   * The net change from the start of the period until now, including what came after its end.
   * Subtracted from the pieces in reach it gives the stock at the start: 2 pieces now and -4 moved
   * mean 6 then.
   */
  readonly movedSinceStart: number;
  /**
   * The same from the end of the period on, for the stock at the end.
   */
  readonly movedSinceEnd: number;
}

const fields = {
  ...pick(parts, 'id', 'name', 'sku', 'partCategoryId', 'isActive', 'alertThreshold', 'sellPrice'),
  ...pick(parts, 'trackStock', 'avgCost', 'buyPrice', 'qtyCache', 'reservedQtyCache', 'branchQtyCache'),
  ...pick(parts, 'lastMovementAt'),
};

const shape = {
  ...fields,
  used: integer(),
  usedCost: nullable(money()),
  sold: integer(),
  movedSinceStart: integer(),
  movedSinceEnd: integer(),
  movedAt: nullable(timestamp()),
};

/** Sorted by name. */
export async function listStockedParts(
  read: Reader,
  viewer: ReportViewer,
  { period, branchId, partCategoryId, supplierId }: ReportFilters,
): Promise<StockedPart[]> {
  const { tenantId, branchIds, seesCosts } = viewer;
  const unitCostOf = await readUnitCosts(read, tenantId);
  const days = periodBounds(period);
  const isUse = sql`m.type IN ('case_use', 'case_return') AND ${within(days, sql`m.occurred_at`)}`;
  const isSale = sql`m.type IN ('sale', 'sale_return') AND ${within(days, sql`m.occurred_at`)}`;
  // Use and sale are stored as negative quantities, so the minus signs turn them into positive
  // counts from which returns are taken off. The movements are not limited to the period as a
  // whole, since the sums since its start and end and the latest date reach up to now. The left
  // join keeps parts that never moved. Their cost is set to 0 by a test on the joined row and not
  // by coalesce, which would also turn an unknown cost into 0.
  const rows = await read.all(
    sql`WITH moved AS (
          SELECT m.part_id,
            -sum(iif(${isUse}, m.qty, 0)) AS used,
            -${sumIfKnown(sql`m.qty * m.unit_cost`, isUse)} AS used_cost,
            -sum(iif(${isSale}, m.qty, 0)) AS sold,
            sum(iif(m.occurred_at >= ${days.start}, m.qty, 0)) AS moved_since_start,
            sum(iif(m.occurred_at >= ${days.end}, m.qty, 0)) AS moved_since_end,
            max(m.occurred_at) AS moved_at
          FROM ${standingMovements} m
          WHERE ${every(rowsInReach(viewer, 'm'), branchId && sql`m.branch_id = ${branchId}`)}
          GROUP BY m.part_id)
        SELECT ${namesOf(fields, 'p')}, coalesce(used, 0) AS used, iif(moved.part_id IS NULL, 0, used_cost) AS used_cost,
          coalesce(sold, 0) AS sold, coalesce(moved_since_start, 0) AS moved_since_start,
          coalesce(moved_since_end, 0) AS moved_since_end, moved_at
        FROM ${parts} p LEFT JOIN moved ON moved.part_id = p.id
        WHERE ${every(
          liveRowsOf(tenantId, 'p'),
          sql`p.track_stock`,
          partCategoryId && sql`p.part_category_id = ${partCategoryId}`,
          supplierId && sql`p.supplier_id = ${supplierId}`,
        )}
        ORDER BY p.name, p.id`,
    shape,
  );
  return rows.map(({ movedAt, usedCost, ...part }) => {
    const { qtyCache, branchQtyCache } = part;
    const ofBranches = readObject(branchQtyCache);
    // A branch that is missing from the stored object, or has no whole number there, counts as 0.
    const qtyIn = (id: string) => wholeOf(ofBranches[id]) ?? 0;
    const qty = branchId ? qtyIn(branchId) : qtyCache;
    // Stays empty for a member without a list of branches, who then has all pieces in reach. With
    // 5 pieces stored as 2 here and 3 there, a member of there gets 5 - 2 = 3.
    const outOfReach = Object.keys(ofBranches).filter((id) => branchIds?.length && !branchIds.includes(id));
    return {
      ...part,
      qty,
      qtyInReach: branchId ? qty : qtyCache - sumOf(outOfReach, qtyIn),
      available: branchId ? qty : availableQty(part),
      cost: seesCosts ? costOf(qty, unitCostOf(part)) : undefined,
      usedCost: seesCosts ? usedCost : undefined,
      lastMovementAt: branchId ? movedAt : part.lastMovementAt,
    };
  });
}

/** No pieces cost nothing, whatever one would cost. */
function costOf(qty: number, unitCost: number | null): number | null {
  // The quantity is tested first, so an unknown unit cost does no harm when there are no pieces.
  // After that a null cost passes through as null. A negative stock gives a negative cost: -2
  // pieces at 10 are -20.
  return qty === 0 ? 0 : unitCost && qty * unitCost;
}
