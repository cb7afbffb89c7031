import { type Sql, sql } from '#core/db/sql.ts';
import { standingMovements } from '#core/db/standing-movements.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { parts } from '#core/db/tables/parts.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { isTakenBack } from '#features/parts/data/index.ts';
import { columnTimes } from '../../store/server-tables.ts';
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

/** Whether a cost was filled in by this rule, and all deliveries at that price were taken back: it may have been mistyped. */
const isMistold: Sql = sql`EXISTS (SELECT 1 FROM ${columnTimes}
    WHERE row_id = ${stockMovements}.id AND column_name = 'unit_cost')
  AND (SELECT min(${isTakenBack}) FROM ${standingMovements} m WHERE m.part_id = ${stockMovements}.part_id
    AND m.type = 'purchase' AND m.unit_cost = ${stockMovements}.unit_cost)`;

/** Once the cost of a part becomes known, it is filled in for earlier movements, sales and quotes without one. */
export const lateCosts: Rule = {
  follows: [through(parts, 'id'), ofReopenedQuotes],
  async bringUpToDate(shop, ids) {
    const open = sql`part_id IN ${ids} AND (unit_cost IS NULL OR ${isMistold})`;
    for (const { id, partId, casePartId, batchId, unitCost: told } of await shop.find(stockMovements, open)) {
      // The average still counts what was mistyped.
      const unitCost =
        told === null ? await costOf(shop, partId) : (await shop.read(parts, partId))!.buyPrice;
      if (unitCost === null || unitCost === told) continue;
      const version = await shop.update(stockMovements, id, { unitCost });
      await noteChange(shop.tx, { rowId: id, changedAt: shop.now, version, deviceId: null }, ['unit_cost']);
      const line = casePartId === null ? undefined : await shop.read(caseParts, casePartId);
      if (line?.buyPrice === (told ?? 0)) await shop.update(caseParts, line.id, { buyPrice: unitCost });
      const ofSale = sql`sale_id = ${batchId} AND part_id = ${partId} AND unit_cost = ${told ?? 0}`;
      for (const sold of await shop.find(saleLines, ofSale))
        await shop.update(saleLines, sold.id, { unitCost });
    }
    // What a customer has answered keeps its figures.
    const isOpen = sql`quote_id IN (SELECT id FROM ${quotes} WHERE status IN ${unanswered})`;
    for (const line of await shop.find(quoteLines, sql`part_id IN ${ids} AND unit_cost = 0 AND ${isOpen}`)) {
      await shop.updateIfChanged(quoteLines, line, { unitCost: (await costOf(shop, line.partId)) ?? 0 });
    }
  },
};
