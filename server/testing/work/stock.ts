/*
 * Simulates work with the stock: deliveries, corrections, counts, parts used in repairs and
 * returns to a supplier. Each piece of work picks random rows from the local database and leaves
 * quietly if one it needs is missing. Most of them write through a transaction, but the return to
 * a supplier is a call to the server and has to cope with lost answers. The exported list sets the
 * rights for each and repeats some of them to make them more frequent.
 */
import { stockAdjustmentReasons } from '#core/codes/parts.ts';
import { newId } from '#core/data/new-id.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { suppliers } from '#core/db/tables/suppliers.ts';
import { createPartApi } from '#features/parts/data/catalogue/part-api.ts';
import { closeCount, recordCounted, startCount } from '#features/parts/data/counts/write-count.ts';
import { addCaseParts } from '#features/parts/data/repair/add-case-parts.ts';
import { markCasePartUsed, removeCasePart } from '#features/parts/data/repair/change-case-part.ts';
import { adjustStock } from '#features/parts/data/stock/adjust-stock.ts';
import { receiveStock } from '#features/parts/data/stock/receive-stock.ts';
import { takeBackDelivery } from '#features/parts/data/stock/take-back-delivery.ts';
import { simulatedAction } from '../simulated-action.ts';
import { hasServerRefused, offeredTo, one, type Shop, type Work } from './work.ts';

const deliver: Work = async ({ writer, database, random, news }) => {
  const part = await one({ tx: database, random }, parts);
  if (!part) return;
  // The same part can be in two boxes of a delivery.
  const boxes = Array.from({ length: 1 + random.below(2) }, () => ({
    partId: part.id,
    qty: 1 + random.below(5),
    unitCost: news,
  }));
  await writer.transaction(receiveStock, { lines: boxes });
};

/** Takes back what somebody has booked of a delivery. Two members may do so with the same one. */
const takeBack: Work = async ({ writer, database, random }) => {
  const delivery = await one({ tx: database, random }, stockMovements, ({ type }) => type === 'purchase');
  // A purchase movement without a batch cannot be taken back, since the batch and the part
  // together name what is undone.
  if (!delivery?.batchId) return;
  const { partId, batchId } = delivery;
  await writer.transaction(takeBackDelivery, { partId, batchId });
};

const adjust: Work = async ({ writer, database, random }) => {
  const part = await one({ tx: database, random }, parts);
  if (!part) return;
  // Covers both ways to correct a stock: a step of -2 or +1 from what is there, or a fixed new
  // quantity from 0 to 8.
  const change = random.chance(0.5) ? { by: random.pick([-2, 1]) } : { to: random.below(9) };
  await writer.transaction(adjustStock, {
    partId: part.id,
    change,
    reason: random.pick(stockAdjustmentReasons.all),
  });
};

const addToRepair: Work = async ({ writer, database, random }) => {
  const device = await one({ tx: database, random }, caseItems);
  const part = await one({ tx: database, random }, parts);
  if (!device || !part) return;
  // The repair is taken from the chosen device, so that the two ids belong together.
  const added = {
    caseId: device.caseId,
    caseItemId: device.id,
    state: random.pick(['used', 'planned']),
  } as const;
  await writer.transaction(addCaseParts, {
    ...added,
    parts: [{ partId: part.id, qty: 1 + random.below(2) }],
  });
};

const useOrRemove: Work = async ({ writer, database, random }) => {
  const line = await one({ tx: database, random }, caseParts);
  // The line is picked whatever its state, so either function may meet one that is already used.
  if (line) await writer.transaction(random.pick([markCasePartUsed, removeCasePart]), line);
};

/** Counts parts. Two people who count at the same time sometimes count the same part. */
const count: Work = async ({ writer, database, random }) => {
  const known = { tx: database, random };
  const open = await one(known, inventoryCounts, ({ status }) => status === 'in_progress');
  // About one time in ten an open count is closed, and two out of three closings complete it.
  // Closing ends this turn, so nothing is recorded in the closed count.
  if (open && random.chance(0.1)) {
    await writer.transaction(closeCount, open.id, random.pick(['completed', 'completed', 'cancelled']));
    return;
  }
  // Joins the open count if this device knows of one, and starts another only if not. The count is
  // started before a part is looked for, so it may stay empty.
  const countId = open?.id ?? (await writer.transaction(startCount, random.chance(0.3)));
  const part = await one(known, parts);
  if (!part) return;
  // Either adds one to what was counted so far, or sets a total from 0 to 8.
  const counted = random.chance(0.8) ? { more: 1 } : { total: random.below(9) };
  await writer.transaction(recordCounted, { countId, partId: part.id, counted });
};

function catalogueOf({ api, database }: Pick<Shop, 'api' | 'database'>) {
  // Stands in for both the upload and the rendering of photos, so work that reaches either fails
  // with this error.
  const noPhotos = () => Promise.reject(new Error('Nobody takes photos here'));
  const server = simulatedAction({ api, database });
  return createPartApi({ server, files: { upload: noPhotos }, render: noPhotos });
}

const returnToSupplier: Work = async ({ random, now, branchId, ...shop }) => {
  const known = { tx: shop.database, random };
  const part = await one(known, parts);
  const supplier = await one(known, suppliers);
  if (!part || !supplier) return;
  const returned = {
    supplierId: supplier.id,
    reference: 'AV-12',
    note: '',
    lines: [{ partId: part.id, qty: 1 }],
  };
  // Made once, outside the loop, so that each press sends the same id and a repeat can be
  // recognised as the same return.
  const attempt = { id: newId(now), branchId };
  for (let press = 0; press < 3; press++) {
    // Success and refusal both count as an answer and end the loop. If the server could not be
    // reached, hasServerRefused gives false and the same return is pressed again, three times at
    // most. An error that is not an ExplainedError is thrown on.
    const isAnswered = await catalogueOf(shop)
      .returnToSupplier(returned, attempt)
      .then(() => true, hasServerRefused);
    if (isAnswered) break;
  }
};

/**
 * One list asks for any one of its permissions, so nesting is how several are required at once.
 * Taking back a delivery needs all three: parts.manage, parts.view_buy_price and stock.adjust.
 */
export const stockWork = [
  ...offeredTo(
    ['parts.manage'],
    ...offeredTo(['parts.view_buy_price'], deliver, ...offeredTo(['stock.adjust'], takeBack)),
    returnToSupplier,
  ),
  ...offeredTo(['stock.adjust'], adjust, count, count, count),
  ...offeredTo(['cases.edit'], addToRepair, useOrRemove, useOrRemove),
];
