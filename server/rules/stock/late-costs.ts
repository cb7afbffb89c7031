import { sql } from '#core/db/sql.ts';
import { standingMovements } from '#core/db/standing-movements.ts';
import { pick, type Row } from '#core/db/table.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { parts } from '#core/db/tables/parts.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { DAY } from '#core/time/durations.ts';
import { costMethodSetting } from '#features/parts/data/index.ts';
import { columnTimes } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { noteChange } from '../../sync/note-change.ts';
import { unanswered } from '../quotes/quote-figures.ts';
import { type Link, type Rule, through } from '../settle.ts';
import { costOf } from './hidden-costs.ts';

/** What became known while a quote was refused counts once that is open again. */
const ofReopenedQuotes: Link = {
  table: quotes,
  concerned: (ids) =>
    sql`SELECT DISTINCT part_id AS id FROM ${quoteLines}
        WHERE quote_id IN ${ids} AND unit_cost = 0 AND part_id IS NOT NULL`,
};

type Movement = Row<typeof stockMovements>;

/** Once the cost of a part becomes known, it is filled in for earlier movements, sales and quotes without one. */
export const lateCosts: Rule = {
  follows: [through(parts, 'id'), ofReopenedQuotes],
  async bringUpToDate(shop, ids) {
    for (const movement of await shop.find(stockMovements, sql`part_id IN ${ids} AND unit_cost IS NULL`)) {
      await charge(shop, movement, await costOf(shop, movement.partId));
    }
    // What a customer has answered keeps its figures.
    const isOpen = sql`quote_id IN (SELECT id FROM ${quotes} WHERE status IN ${unanswered})`;
    for (const line of await shop.find(quoteLines, sql`part_id IN ${ids} AND unit_cost = 0 AND ${isOpen}`)) {
      await shop.updateIfChanged(quoteLines, line, { unitCost: (await costOf(shop, line.partId)) ?? 0 });
    }
  },
};

/** How long people take to type a delivery anew: perhaps the shop is closed the next day. */
const SOON = 2 * DAY;

/**
 * Charges what was used or sold at a mistyped price at the right one, once its delivery was taken back and is typed anew. A price
 * that another delivery has, too, was right.
 */
export async function correctMistyped(
  shop: ShopWriter,
  { type, partId, unitCost, createdAt }: Movement,
): Promise<void> {
  if (type !== 'purchase' || !unitCost) return;
  const mistyped = await shop.tx.all(
    sql`SELECT m.unit_cost, min(m.created_at) AS created_at FROM ${standingMovements} m
        LEFT JOIN ${standingMovements} back
          ON back.part_id = m.part_id AND back.batch_id = m.batch_id AND back.type = 'adjustment'
        WHERE m.part_id = ${partId} AND m.type = 'purchase' GROUP BY m.unit_cost
        HAVING count(*) = count(back.id) AND max(back.created_at) BETWEEN ${createdAt - SOON} AND ${createdAt}`,
    pick(stockMovements, 'unitCost', 'createdAt'),
  );
  if (mistyped.length === 0) return;
  // The average had counted the wrong price, too. Since the delivery was taken back, it does not.
  const settings = await readTenantSettings(shop.tx, shop.tenantId);
  const isAverage = costMethodSetting.of(settings) === 'weightedAverage';
  const average = isAverage ? (await shop.read(parts, partId))!.avgCost : null;
  for (const { unitCost: wrong, createdAt: since } of mistyped) {
    const corrected = (cost: number | null) => (cost === wrong ? unitCost : (average ?? cost));
    const filledIn = sql`SELECT changed_at FROM ${columnTimes} WHERE row_id = id AND column_name = 'unit_cost'`;
    const charged = sql`part_id = ${partId} AND type NOT IN ('purchase', 'adjustment')
      AND coalesce((${filledIn}), created_at) >= ${since}`;
    for (const movement of await shop.find(stockMovements, charged))
      await charge(shop, movement, corrected(movement.unitCost));
    const planned = sql`part_id = ${partId} AND state <> 'used' AND created_at >= ${since}`;
    for (const line of await shop.find(caseParts, planned))
      await shop.updateIfChanged(caseParts, line, { buyPrice: corrected(line.buyPrice)! });
  }
}

/** Writes what the pieces of a movement cost, also for the repair or the sale that took them, and notes when that was said. */
async function charge(
  shop: ShopWriter,
  { id, partId, casePartId, batchId, unitCost: before }: Movement,
  unitCost: number | null,
): Promise<void> {
  if (unitCost === null || unitCost === before) return;
  const version = await shop.update(stockMovements, id, { unitCost });
  await noteChange(shop.tx, { rowId: id, changedAt: shop.now, version, deviceId: null }, ['unit_cost']);
  const line = casePartId === null ? undefined : await shop.read(caseParts, casePartId);
  if (line?.buyPrice === (before ?? 0)) await shop.update(caseParts, line.id, { buyPrice: unitCost });
  const ofSale = sql`sale_id = ${batchId} AND part_id = ${partId} AND unit_cost = ${before ?? 0}`;
  for (const sold of await shop.find(saleLines, ofSale)) await shop.update(saleLines, sold.id, { unitCost });
}
