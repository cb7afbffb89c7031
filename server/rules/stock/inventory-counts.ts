import { integer, uuid } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { standingMovements } from '#core/db/standing-movements.ts';
import type { Row } from '#core/db/table.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { parts } from '#core/db/tables/parts.ts';
import { readBeginnings, uncountedIn } from '#features/parts/data/index.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { Step } from '../../sync/apply-operation.ts';
import { Conflict } from '../../sync/conflict.ts';
import { madeAtOf } from '../../sync/server-time.ts';
import { stillThere } from './retell-stock.ts';
import { correctStock } from './stock-books.ts';

type Count = Row<typeof inventoryCounts>;

/**
 * What happens when a count is started or closed. A completed count corrects the stock. A closed count cannot change.
 */
export const countStep: Step = async (shop, operation, _, before) => {
  const madeAt = madeAtOf(operation, shop);
  if (!before) {
    // Uses the server's time, so that two counts that follow each other do not seem to overlap.
    await shop.update(inventoryCounts, operation.entity_id, { startedAt: madeAt });
    return;
  }
  const count = before as Count;
  if (!('status' in operation.changes)) return;
  // Two devices have closed the count in the same way.
  if (count.status === operation.changes.status) return;
  if (count.status !== 'in_progress') throw new Conflict('count_not_in_progress');
  if (operation.changes.status !== 'completed') return;
  const completed = { completedBy: operation.user_id, completedAt: madeAt };
  await shop.update(inventoryCounts, count.id, completed);
  if (count.zeroUncounted) await emptyUncounted(shop, { ...count, ...completed }, madeAt);
};

/**
 * Lines may arrive after their count was completed, and still count: the pieces are on the shelf. Only a cancelled
 * count refuses them.
 */
export const countLineStep: Step = async (shop, operation) => {
  const { id, inventoryCountId } = (await shop.read(inventoryCountLines, operation.entity_id))!;
  const count = await shop.read(inventoryCounts, inventoryCountId);
  if (!count || count.status === 'cancelled') throw new Conflict('count_not_in_progress');
  // Gives the line a new version even if another device has written it since, because the scans of both are added up.
  await shop.update(inventoryCountLines, id, {});
};

async function emptyUncounted(shop: ShopWriter, count: Count, occurredAt: number): Promise<void> {
  const { id, branchId } = count;
  const uncounted = await shop.find(parts, uncountedIn(id));
  const began = (await readBeginnings(shop.tx, [id])).get(id)!;
  const stock = await shop.tx.all(
    sql`SELECT part_id, sum(qty) AS known, sum(iif(occurred_at > ${began}, max(0, qty), 0)) AS came FROM ${standingMovements}
        WHERE part_id IN ${uncounted.map((part) => part.id)} AND occurred_at <= ${occurredAt}
          AND (${branchId} IS NULL OR branch_id = ${branchId})
        GROUP BY part_id`,
    { partId: uuid(), known: integer(), came: integer() },
  );
  const byId = new Map(uncounted.map((part) => [part.id, part]));
  for (const { partId, known, came } of stock) {
    const qty = stillThere(known, came) - known;
    if (qty !== 0) await correctStock(shop, byId.get(partId)!, count, { qty, occurredAt });
  }
}
