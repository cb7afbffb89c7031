import { stockAdjustmentReasons } from '#core/codes/parts.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { parts } from '#core/db/tables/parts.ts';
import { addCaseParts } from '#features/parts/data/repair/add-case-parts.ts';
import { markCasePartUsed, removeCasePart } from '#features/parts/data/repair/change-case-part.ts';
import { adjustStock } from '#features/parts/data/stock/adjust-stock.ts';
import { receiveStock } from '#features/parts/data/stock/receive-stock.ts';
import { asAction, type OpenShop, offeredTo, one, type Work } from './work.ts';

const deliver: Work = async ({ writer, database, random, now, news }) => {
  const part = await one({ tx: database, random }, parts);
  if (!part) return;
  // The same part can come in two boxes.
  const boxes = Array.from({ length: 1 + random.below(2) }, () => ({
    partId: part.id,
    qty: 1 + random.below(5),
    unitCost: news,
  }));
  await receiveStock(writer, { lines: boxes }, now);
};

const adjust: Work = async ({ writer, database, random, now }) => {
  const part = await one({ tx: database, random }, parts);
  if (!part) return;
  const change = random.chance(0.5) ? { by: random.pick([-2, 1]) } : { to: random.below(9) };
  await adjustStock(
    writer,
    { partId: part.id, change, reason: random.pick(stockAdjustmentReasons.all) },
    now,
  );
};

const addToRepair: Work = async ({ writer, database, random, now }) => {
  const device = await one({ tx: database, random }, caseItems);
  const part = await one({ tx: database, random }, parts);
  if (!device || !part) return;
  const added = {
    caseId: device.caseId,
    caseItemId: device.id,
    state: random.pick(['used', 'planned']),
  } as const;
  await addCaseParts(writer, { ...added, parts: [{ partId: part.id, qty: 1 + random.below(2) }] }, now);
};

const useOrRemove: Work = async ({ writer, database, random, now }) => {
  const line = await one({ tx: database, random }, caseParts);
  if (line) await random.pick([markCasePartUsed, removeCasePart])(writer, line, now);
};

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
      ...guess,
      countedQty,
      partId: part.id,
      inventoryCountId: open.id,
      countedAt: now,
    });
  } else await tx.update(inventoryCounts, open.id, { status: random.pick(['completed', 'cancelled']) });
}

export const stockWork = [
  ...offeredTo(['parts.manage'], deliver),
  ...offeredTo(['stock.adjust'], adjust, asAction(count)),
  ...offeredTo(['cases.edit'], addToRepair, useOrRemove, useOrRemove),
];
