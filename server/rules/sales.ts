import { groupBy, sumOf } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { Conflict, type Step } from '../sync/apply-operation.ts';
import { type Rule, through } from './settle.ts';

/** A sale is voided once: a second void would bring the stock and the money back twice. */
export const saleStep: Step = async (_, { changes }, __, before) => {
  const isVoided = (before as Row<typeof sales> | undefined)?.status === 'voided';
  if (isVoided && 'status' in changes) throw new Conflict('sale_already_voided');
};

export const saleMargins: Rule = {
  follows: [through(sales, 'id'), through(saleLines, 'saleId')],
  async bringUpToDate(shop, ids) {
    const lines = groupBy(await shop.find(saleLines, sql`sale_id IN ${ids}`), ({ saleId }) => saleId);
    for (const sale of await shop.find(sales, sql`id IN ${ids}`)) {
      const costTotal = sumOf(lines.get(sale.id) ?? [], ({ qty, unitCost }) => qty * unitCost);
      await shop.updateIfChanged(sales, sale, { costTotal, margin: sale.total - costTotal });
    }
  },
};
