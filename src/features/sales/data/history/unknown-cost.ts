import { notDeleted } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';

/**
 * A condition on the sales `s`: the cost of at least one part is unknown, to the shop or on this device. If the shop does not
 * know it, the stored margin is too high, so it must not be shown.
 */
export const withUnknownCost = sql`(s.margin IS NULL OR EXISTS (SELECT 1 FROM ${saleLines} l JOIN ${parts} p ON p.id = l.part_id
  WHERE l.sale_id = s.id AND ${notDeleted('l')} AND coalesce(l.unit_cost, 0) = 0
    AND p.track_stock AND p.buy_price IS NULL AND p.avg_cost IS NULL))`;
