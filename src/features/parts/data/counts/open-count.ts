/*
 * Finds the stock count under way in a branch, lists what was counted in it and works out what
 * completing it will change. Several devices may each have started a row for the same count, so
 * the conditions from `same-count.ts` gather the lines and the start time across those rows. The
 * providers wrap functions that take a `Reader`, so the same queries can also run inside a
 * transaction, as `startCount` does with `findOpenCount`.
 */
import { boolean, string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { every, sql } from '#core/db/sql.ts';
import { standingMovements } from '#core/db/standing-movements.ts';
import { pick } from '#core/db/table.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { parts } from '#core/db/tables/parts.ts';
import { figureQuery } from '#core/shop/figure-query.ts';
import { queryOfWorkplace, shopQueryBy } from '#core/shop/shop-query.ts';
import type { OfShop, Viewer } from '#core/shop/viewer.ts';
import { readUnitCosts } from '../stock/unit-cost.ts';
import { ofSameCount, readBeginnings, uncountedIn, underWayWith } from './same-count.ts';

/**
 * The stock count that is in progress in this branch. If there are several rows, the latest: `underWayWith` finds the
 * others.
 */
export const openInventoryCountProvider = queryOfWorkplace('openInventoryCount', undefined, findOpenCount);

export function findOpenCount(
  read: Reader,
  { tenantId, branchId }: { readonly tenantId: string; readonly branchId: string | null },
) {
  // Without a branch no branch condition applies, so the latest open count of the shop is found,
  // whichever branch it belongs to.
  const open = every(
    liveRowsOf(tenantId),
    sql`status = 'in_progress'`,
    branchId !== null && sql`branch_id = ${branchId}`,
  );
  return read.first(
    sql`SELECT id FROM ${inventoryCounts} WHERE ${open} ORDER BY started_at DESC LIMIT 1`,
    pick(inventoryCounts, 'id'),
  );
}

/** How a count stands, and whether it corrects the stock once it is completed. */
export function readCountResult(read: Reader, countId: string) {
  // Lines of the other rows of the same count matter too: a difference found on a second device
  // also means a correction.
  const differs = sql`SELECT 1 FROM ${inventoryCounts} other JOIN ${inventoryCountLines} line ON line.inventory_count_id = other.id
    WHERE ${ofSameCount('count', 'other')} AND line.difference <> 0`;
  return read.first(
    sql`SELECT status, zero_uncounted OR EXISTS (${differs}) AS corrects FROM ${inventoryCounts} count WHERE id = ${countId}`,
    { ...pick(inventoryCounts, 'status'), corrects: boolean() },
  );
}

/** How many parts have a counted stock, in all branches. */
export const countablePartsTotalProvider = figureQuery('countablePartsTotal', 0, (read, { tenantId }) =>
  countRows(read, sql`${parts} WHERE ${liveRowsOf(tenantId)} AND is_active AND track_stock`),
);

/**
 * How many parts were not counted at all and will get a stock of 0. Undefined if the count leaves such parts alone.
 */
export const partsToEmptyProvider = shopQueryBy('partsToEmpty', undefined, countPartsToEmpty);

export async function countPartsToEmpty(
  read: Reader,
  { tenantId }: OfShop,
  countId: string,
): Promise<number | undefined> {
  // One row that asks for emptying is enough, even if it is not the row of `countId`. A count that
  // is no longer in progress finds nothing here and gives undefined.
  const emptying = await read.first(
    sql`SELECT branch_id FROM ${inventoryCounts} WHERE id IN (${underWayWith(countId)}) AND zero_uncounted`,
    pick(inventoryCounts, 'branchId'),
  );
  if (!emptying) return undefined;
  const { branchId } = emptying;
  // The entry exists: the query above found a row through `countId`, and `readBeginnings` matches
  // each count at least with itself.
  const began = (await readBeginnings(read, [countId])).get(countId)!;
  // The stock per branch is a JSON object keyed by branch id. Invalid JSON or a missing branch
  // reads as 0, so that the comparison below never meets null.
  const inStock = branchId
    ? sql`iif(json_valid(branch_qty_cache), coalesce(branch_qty_cache ->> ${branchId}, 0), 0)`
    : sql`qty_cache`;
  // Pieces that came in after the count began, which nobody could have counted. Outgoing movements
  // add 0 instead of lowering the sum.
  const came = sql`(SELECT coalesce(sum(max(0, m.qty)), 0) FROM ${standingMovements} m
    WHERE m.part_id = ${parts}.id AND m.occurred_at > ${began} AND (${branchId} IS NULL OR m.branch_id = ${branchId}))`;
  // Counts the parts whose stock differs from what may stay, namely the later arrivals, at most
  // the stock itself and at least 0. With 5 in stock and 2 arrived since, 2 may stay and the part
  // is counted; with 3 and 3 it is not. A stock of -2 is counted as well, since it would rise to
  // 0.
  return countRows(
    read,
    sql`${parts} WHERE ${liveRowsOf(tenantId)} AND ${uncountedIn(countId)} AND ${inStock} <> max(0, min(${inStock}, ${came}))`,
  );
}

/** The counted parts, latest first. */
export const inventoryCountLinesProvider = shopQueryBy('inventoryCountLines', [], listCountLines);

export type CountLine = Awaited<ReturnType<typeof listCountLines>>[number];

/**
 * `avgCost`, `buyPrice` and `trackStock` are read only to work out the unit cost, and are not
 * passed on.
 */
const shape = {
  ...pick(inventoryCountLines, 'id', 'partId', 'expectedQty', 'countedQty'),
  ...pick(parts, 'sku', 'avgCost', 'buyPrice', 'trackStock'),
  partName: string(),
};

async function listCountLines(read: Reader, { tenantId, seesCosts }: Viewer, countId: string) {
  const [costOf, lines] = await Promise.all([
    readUnitCosts(read, tenantId),
    read.all(
      sql`SELECT l.id, l.part_id, l.expected_qty, l.counted_qty, p.name AS part_name, p.sku, p.avg_cost,
            p.buy_price, p.track_stock
          FROM ${inventoryCountLines} l JOIN ${parts} p ON p.id = l.part_id
          WHERE l.inventory_count_id IN (${underWayWith(countId)}) AND ${liveRowsOf(tenantId, 'l')}
          ORDER BY l.counted_at DESC, l.id`,
      shape,
    ),
  ]);
  // Two devices may both have counted a part before they were in sync. The latest result counts.
  const found = new Set<string>();
  // The rows come latest first, so the first one of each part is kept. `recordCounted` picks its
  // line in the same order, so a new scan continues the line shown here. `add` returns the set,
  // which is truthy and lets the row through.
  const latest = lines.filter(({ partId }) => !found.has(partId) && found.add(partId));
  // A null cost also makes `countDifferences` withhold the total value, so a hidden cost cannot be
  // worked out from it.
  return latest.map(({ avgCost, buyPrice, trackStock, ...line }) => ({
    ...line,
    unitCost: seesCosts ? costOf({ avgCost, buyPrice, trackStock }) : null,
  }));
}
