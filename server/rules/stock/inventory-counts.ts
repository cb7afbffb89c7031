import { integer, timestamp, uuid } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { costMethodSetting, unitCostOf } from '#features/parts/data/stock/unit-cost.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { Conflict, type Step } from '../../sync/apply-operation.ts';
import { byServerClock, madeAtOf } from '../../sync/server-time.ts';
import { type Rule, through } from '../settle.ts';

type Count = Row<typeof inventoryCounts>;

/** A validated count corrects the stock; one that is closed stays as it is. */
export const countStep: Step = async (shop, operation, _, before) => {
  const count = before as Count | undefined;
  if (!count || !('status' in operation.changes)) return;
  // Two devices may end it in the same way.
  if (count.status === operation.changes.status) return;
  if (count.status !== 'in_progress') throw new Conflict('count_not_in_progress');
  if (operation.changes.status !== 'completed') return;
  const completedAt = madeAtOf(operation, shop);
  await shop.update(inventoryCounts, count.id, { completedBy: operation.user_id, completedAt });
  if (!count.zeroUncounted) return;
  await emptyUncounted(shop, (await shop.read(inventoryCounts, count.id))!, completedAt);
};

export const countLineStep: Step = async (shop, operation) => {
  const line = (await shop.read(inventoryCountLines, operation.entity_id))!;
  const count = await shop.read(inventoryCounts, line.inventoryCountId);
  if (count?.status !== 'in_progress') throw new Conflict('count_not_in_progress');
  const countedAt = byServerClock(line.countedAt, operation);
  await shop.updateIfChanged(inventoryCountLines, line, { countedAt });
};

/** How far each counted part is from what should have been there at that moment. */
export const countDifferences: Rule = {
  follows: [
    through(inventoryCountLines, 'id'),
    // What another device sold before the count may arrive after it.
    {
      table: stockMovements,
      concerned: (ids) =>
        sql`SELECT DISTINCT line.id FROM ${inventoryCountLines} line
            JOIN ${stockMovements} movement ON movement.part_id = line.part_id WHERE movement.id IN ${ids}`,
    },
  ],
  async bringUpToDate(shop, ids) {
    for (const line of await shop.find(inventoryCountLines, sql`id IN ${ids}`)) {
      const count = await shop.read(inventoryCounts, line.inventoryCountId);
      if (count?.status !== 'in_progress') continue;
      const expectedQty = await stockAt(shop, { ...count, partId: line.partId, at: line.countedAt });
      const difference = line.countedQty - expectedQty;
      await shop.updateIfChanged(inventoryCountLines, line, { expectedQty, difference });
    }
  },
};

/**
 * Brings the stock to what was last counted, as of that moment. What somebody took before and only sends later was missing
 * from the shelf already, and where two counts found the same, it is corrected once.
 */
export const countCorrections: Rule = {
  follows: [
    through(stockMovements, 'partId'),
    {
      table: inventoryCounts,
      concerned: (ids) =>
        sql`SELECT DISTINCT part_id AS id FROM ${inventoryCountLines} WHERE inventory_count_id IN ${ids}`,
    },
  ],
  async bringUpToDate(shop, ids) {
    const found = await lastCounted(shop, ids);
    for (const { id, partId, countedQty, at } of found) {
      const count = (await shop.read(inventoryCounts, id))!;
      const qty = countedQty - (await stockAt(shop, { ...count, partId, at }));
      if (qty !== 0) await correct(shop, count, { partId, qty, at });
    }
  },
};

const foundShape = { id: uuid(), partId: uuid(), countedQty: integer(), at: timestamp() };

/** The last that validated counts found of each part, in each branch. What a count set to zero has no line. */
function lastCounted(shop: ShopWriter, partIds: readonly string[]) {
  return shop.tx.all(
    sql`SELECT id, part_id, counted_qty, max(at) AS at FROM (
          SELECT c.id, c.branch_id, l.part_id, l.counted_qty, l.counted_at AS at
          FROM ${inventoryCountLines} l JOIN ${inventoryCounts} c ON c.id = l.inventory_count_id
          WHERE l.part_id IN ${partIds} AND c.status = 'completed'
          UNION ALL
          SELECT c.id, c.branch_id, m.part_id, 0, m.occurred_at
          FROM ${stockMovements} m JOIN ${inventoryCounts} c ON c.id = m.inventory_count_id
          WHERE m.part_id IN ${partIds} AND NOT EXISTS (
            SELECT 1 FROM ${inventoryCountLines} l WHERE l.inventory_count_id = c.id AND l.part_id = m.part_id)
        ) GROUP BY part_id, branch_id`,
    foundShape,
  );
}

/** How many there were by the books, with what the count itself has corrected. */
async function stockAt(
  shop: ShopWriter,
  { id, branchId, status, syncVersion, partId, at }: Count & { partId: string; at: number },
): Promise<number> {
  // What came in the same instant is told apart by what the shop heard first.
  const lastHeard = status === 'completed' ? syncVersion : Number.MAX_SAFE_INTEGER;
  const row = await shop.tx.first(
    sql`SELECT coalesce(sum(qty), 0) AS qty FROM ${stockMovements}
        WHERE part_id = ${partId} AND (occurred_at < ${at} OR inventory_count_id = ${id}
            OR (occurred_at = ${at} AND sync_version <= ${lastHeard}))
          AND (${branchId} IS NULL OR branch_id = ${branchId})`,
    { qty: integer() },
  );
  return row!.qty;
}

async function emptyUncounted(shop: ShopWriter, count: Count, at: number): Promise<void> {
  const uncounted = await shop.find(
    parts,
    sql`is_active = 1 AND track_stock = 1
        AND id NOT IN (SELECT part_id FROM ${inventoryCountLines} WHERE inventory_count_id = ${count.id})`,
  );
  for (const { id: partId } of uncounted) {
    const qty = -(await stockAt(shop, { ...count, partId, at }));
    if (qty !== 0) await correct(shop, count, { partId, qty, at });
  }
}

async function correct(
  shop: ShopWriter,
  { id: inventoryCountId, branchId, completedBy: userId }: Count,
  { partId, qty, at: occurredAt }: { partId: string; qty: number; at: number },
): Promise<void> {
  const part = await shop.read(parts, partId);
  if (!part?.trackStock) return;
  const costMethod = costMethodSetting.of(await readTenantSettings(shop.tx, shop.tenantId));
  const qtyAfter = part.qtyCache + qty;
  await shop.create(stockMovements, {
    type: 'adjustment',
    reason: 'count_correction',
    partId,
    qty,
    qtyAfter,
    unitCost: unitCostOf(part, costMethod),
    wentNegative: qtyAfter < 0,
    inventoryCountId,
    branchId,
    userId,
    occurredAt,
  });
}
