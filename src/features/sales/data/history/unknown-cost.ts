import { notDeleted } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';

/**
 * A condition on the sales `s`: the shop has yet to say what a part of it cost. Nobody knows until then what it left, though a
 * figure is stored.
 */
export const withUnknownCost = sql`EXISTS (SELECT 1 FROM ${saleLines} l JOIN ${parts} p ON p.id = l.part_id
  WHERE l.sale_id = s.id AND ${notDeleted('l')} AND l.unit_cost = 0
    AND p.track_stock AND p.buy_price IS NULL AND p.avg_cost IS NULL)`;
