import { sql } from '#core/db/sql.ts';
import { standingMovements } from '#core/db/standing-movements.ts';
import type { Row } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { parts } from '#core/db/tables/parts.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { upsert } from '#core/db/write.ts';
import { isTakenBack, readLastPrice, sellPriceFromMargin } from '#features/parts/data/index.ts';
import { columnTimes, typedCosts } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { Step } from '../../sync/apply-operation.ts';
import { Conflict } from '../../sync/conflict.ts';
import { noteChange } from '../../sync/note-change.ts';
import { costOf, costOfMovement } from './hidden-costs.ts';
import { correctMistyped } from './late-costs.ts';

// These steps fill in costs that the sending device may not be allowed to see.

export const casePartStep: Step = async (shop, operation) => {
  const line = (await shop.read(caseParts, operation.entity_id))!;
  const device = await shop.read(caseItems, line.caseItemId);
  const repair = await shop.read(cases, line.caseId);
  if (repair && repair.deletedAt !== null) throw new Conflict('entity_deleted');
  if (operation.op === 'delete') return;
  // A part that is assigned to a removed device would be lost from view.
  if (device && device.deletedAt !== null) throw new Conflict('entity_deleted');
  await shop.updateIfChanged(caseParts, line, {
    buyPrice: line.buyPrice || ((await costOf(shop, line.partId)) ?? 0),
  });
};

export const saleLineStep: Step = async (shop, { entity_id: id }) => {
  const line = (await shop.read(saleLines, id))!;
  const device = line.usedDeviceId === null ? undefined : await shop.read(usedDevices, line.usedDeviceId);
  const unitCost = line.unitCost || (device?.purchasePrice ?? (await costOf(shop, line.partId)) ?? 0);
  await shop.updateIfChanged(saleLines, line, { unitCost });
};

/** Updates what follows from a delivery: the selling price, if it depends on the buying price, and that the part is sold again. */
export const partStep: Step = async (shop, operation, _, before) => {
  if (!before) return;
  const known = before as Row<typeof parts>;
  const part = (await shop.read(parts, known.id))!;
  // Also if a colleague deactivated it before the shop heard of the delivery: its pieces would lie there unseen.
  if (operation.changes.is_active) await shop.updateIfChanged(parts, part, { isActive: true });
  if (!('buy_price' in operation.changes)) return;
  const { priceMode, marginBp } = part;
  // Whoever takes a delivery back goes back to the earlier price, and says which one that replaces. A newer one stays.
  const { replaced_buy_price: replaced } = operation.meta ?? {};
  const told = replaced === undefined ? part.buyPrice : known.buyPrice;
  const buyPrice = replaced === known.buyPrice ? await goBackToPrice(shop, part, known.buyPrice) : told;
  // An older version of the app also tells of pieces that came for free.
  const followsCost = priceMode === 'margin' && marginBp !== null && buyPrice;
  const sellPrice =
    followsCost && buyPrice !== known.buyPrice ? sellPriceFromMargin(buyPrice, marginBp) : known.sellPrice;
  await shop.updateIfChanged(parts, part, { buyPrice, sellPrice });
};

/**
 * The price of the last delivery that stands, also if the device had not heard of it, or what somebody has typed since. It is dated
 * like that delivery: one that came since counts, also if it is heard of later.
 */
async function goBackToPrice(
  shop: ShopWriter,
  part: Row<typeof parts>,
  wrong: number | null,
): Promise<number | null> {
  await forgetFilledIn(shop, part.id, wrong);
  const last = await readLastPrice(shop.tx, part.id);
  const change = { rowId: part.id, changedAt: last?.occurredAt ?? 0, version: part.syncVersion };
  await noteChange(shop.tx, { ...change, deviceId: null }, ['buy_price']);
  const typed = await shop.tx.first(sql`SELECT * FROM ${typedCosts} WHERE part_id = ${part.id}`, typedCosts);
  const isTypedSince = typed !== undefined && (!last || typed.until > last.occurredAt);
  return (isTypedSince ? typed.buyPrice : last?.unitCost) ?? null;
}

/** Keeps the cost that a delivery replaces, unless an earlier delivery tells it. */
async function keepTypedCost(
  { tx, tenantId }: ShopWriter,
  { id: partId, buyPrice }: Row<typeof parts>,
  { id, occurredAt: until }: Row<typeof stockMovements>,
): Promise<void> {
  const last = await readLastPrice(tx, partId, id);
  if (buyPrice !== last?.unitCost) await tx.run(upsert(typedCosts, { partId, tenantId, buyPrice, until }));
}

/** The first pieces may have got their cost only from the delivery that was taken back, as nobody had said one before. */
async function forgetFilledIn(shop: ShopWriter, partId: string, wrong: number | null): Promise<void> {
  const delivered = sql`SELECT min(m.created_at) FROM ${standingMovements} m
    WHERE m.part_id = ${partId} AND m.unit_cost = ${wrong} AND ${isTakenBack}`;
  const filledIn = sql`SELECT 1 FROM ${columnTimes}
    WHERE row_id = id AND column_name = 'unit_cost' AND changed_at >= (${delivered})`;
  const first = sql`part_id = ${partId} AND type = 'initial' AND unit_cost = ${wrong} AND EXISTS (${filledIn})`;
  for (const { id } of await shop.find(stockMovements, first))
    await shop.update(stockMovements, id, { unitCost: null });
}

export const movementStep: Step = async (shop, operation) => {
  if (operation.op !== 'create') return;
  const movement = (await shop.read(stockMovements, operation.entity_id))!;
  await shop.updateIfChanged(stockMovements, movement, {
    unitCost: await costOfMovement(shop, movement),
  });
  const { type, partId, batchId } = movement;
  const part = (await shop.read(parts, partId))!;
  if (type === 'purchase') await keepTypedCost(shop, part, movement);
  // A delivery was taken back. If nothing else tells the average, the old one must not stay.
  if (type === 'adjustment' && batchId !== null) await shop.updateIfChanged(parts, part, { avgCost: null });
  await correctMistyped(shop, movement);
};
