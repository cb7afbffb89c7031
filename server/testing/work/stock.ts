import type { Row } from '#core/db/table.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { asAction, type OpenShop, one, type Work } from './work.ts';

export async function moveStock(
  { tx }: OpenShop,
  { id: partId, qtyCache }: Row<typeof parts>,
  movement: Pick<Row<typeof stockMovements>, 'type' | 'qty' | 'occurredAt'> &
    Partial<Row<typeof stockMovements>>,
): Promise<void> {
  await tx.create(stockMovements, { unitCost: 500, ...movement, partId });
  await tx.update(parts, partId, { qtyCache: qtyCache + movement.qty, lastMovementAt: movement.occurredAt });
}

async function count(shop: OpenShop): Promise<void> {
  const { tx, random, now } = shop;
  const open = await one(shop, inventoryCounts, ({ status }) => status === 'in_progress');
  const part = await one(shop, parts);
  if (!open) {
    await tx.create(inventoryCounts, { startedAt: now, zeroUncounted: random.chance(0.3) });
  } else if (part && random.chance(0.7)) {
    const countedQty = random.below(9);
    const guess = { expectedQty: part.qtyCache, difference: countedQty - part.qtyCache };
    await tx.create(inventoryCountLines, {
      ...{ ...guess, countedQty, partId: part.id },
      inventoryCountId: open.id,
      countedAt: now,
    });
  } else await tx.update(inventoryCounts, open.id, { status: random.pick(['completed', 'cancelled']) });
}

export const stockWork: readonly Work[] = [asAction(count)];
