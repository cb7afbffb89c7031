import { integer } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { instant } from '#core/sync/wire.ts';
import { costMethodSetting, unitCostOf } from '#features/parts/data/stock/unit-cost.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { Conflict, type Step } from '../../sync/apply-operation.ts';
import { type Rule, through } from '../settle.ts';
import { partStock } from './part-stock.ts';

type Count = Row<typeof inventoryCounts>;

/** A validated count corrects the stock; one that is closed stays as it is. */
export const countStep: Step = async (shop, operation, _, before) => {
  const count = before as Count | undefined;
  if (!count || !('status' in operation.changes)) return;
  if (count.status !== 'in_progress') throw new Conflict('count_not_in_progress');
  if (operation.changes.status !== 'completed') return;
  const at = instant(operation.client_ts) ?? shop.now;
  const completedBy = operation.user_id;
  await shop.update(inventoryCounts, count.id, { completedBy, completedAt: at });
  await correctStock(shop, count, { at, userId: completedBy });
};

export const countLineStep: Step = async (shop, { entity_id: id }) => {
  const line = (await shop.read(inventoryCountLines, id))!;
  const count = await shop.read(inventoryCounts, line.inventoryCountId);
  if (count?.status !== 'in_progress') throw new Conflict('count_not_in_progress');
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
      const expectedQty = await stockAt(shop, count, line.partId, line.countedAt);
      const difference = line.countedQty - expectedQty;
      await shop.updateIfChanged(inventoryCountLines, line, { expectedQty, difference });
    }
  },
};

async function stockAt(
  shop: ShopWriter,
  { branchId }: Count,
  partId: string,
  at = Number.MAX_SAFE_INTEGER,
): Promise<number> {
  const row = await shop.tx.first(
    sql`SELECT coalesce(sum(qty), 0) AS qty FROM ${stockMovements}
        WHERE part_id = ${partId} AND occurred_at <= ${at} AND (${branchId} IS NULL OR branch_id = ${branchId})`,
    { qty: integer() },
  );
  return row!.qty;
}

async function correctStock(
  shop: ShopWriter,
  count: Count,
  { at, userId }: { at: number; userId: string },
): Promise<void> {
  const costMethod = costMethodSetting.of(await readTenantSettings(shop.tx, shop.tenantId));
  const lines = await shop.find(inventoryCountLines, sql`inventory_count_id = ${count.id}`);
  const differences = new Map(lines.map(({ partId, difference }) => [partId, difference]));
  if (count.zeroUncounted) {
    for (const { id } of await shop.find(parts, sql`is_active = 1 AND track_stock = 1`)) {
      if (!differences.has(id)) differences.set(id, -(await stockAt(shop, count, id)));
    }
  }
  await partStock.bringUpToDate(shop, [...differences.keys()]);
  for (const part of await shop.find(parts, sql`id IN ${[...differences.keys()]}`)) {
    const qty = differences.get(part.id)!;
    if (qty === 0) continue;
    const qtyAfter = part.qtyCache + qty;
    await shop.create(stockMovements, {
      partId: part.id,
      type: 'adjustment',
      reason: 'count_correction',
      unitCost: unitCostOf(part, costMethod),
      wentNegative: qtyAfter < 0,
      inventoryCountId: count.id,
      branchId: count.branchId,
      occurredAt: at,
      ...{ qty, qtyAfter, userId },
    });
  }
}
