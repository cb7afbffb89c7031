import { sql } from '#core/db/sql.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { parts } from '#core/db/tables/parts.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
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

/** Once the cost of a part becomes known, it is filled in for earlier movements, sales and quotes without one. */
export const lateCosts: Rule = {
  follows: [through(parts, 'id'), ofReopenedQuotes],
  async bringUpToDate(shop, ids) {
    for (const movement of await shop.find(stockMovements, sql`part_id IN ${ids} AND unit_cost IS NULL`)) {
      const unitCost = await costOf(shop, movement.partId);
      if (unitCost === null) continue;
      await shop.update(stockMovements, movement.id, { unitCost });
      const line = movement.casePartId === null ? undefined : await shop.read(caseParts, movement.casePartId);
      if (line?.buyPrice === 0) await shop.update(caseParts, line.id, { buyPrice: unitCost });
      const ofSale = sql`sale_id = ${movement.batchId} AND part_id = ${movement.partId} AND unit_cost = 0`;
      for (const { id } of await shop.find(saleLines, ofSale)) await shop.update(saleLines, id, { unitCost });
    }
    // What a customer has answered keeps its figures.
    const isOpen = sql`quote_id IN (SELECT id FROM ${quotes} WHERE status IN ${unanswered})`;
    for (const line of await shop.find(quoteLines, sql`part_id IN ${ids} AND unit_cost = 0 AND ${isOpen}`)) {
      await shop.updateIfChanged(quoteLines, line, { unitCost: (await costOf(shop, line.partId)) ?? 0 });
    }
  },
};
