import { sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';

/**
 * A condition on the quote lines `l`: nobody knew what the part cost. The server then stores 0, though only a part without a
 * counted stock may cost nothing.
 */
export const withUnknownCost = sql`coalesce(l.unit_cost, 0) = 0 AND EXISTS (SELECT 1 FROM ${parts} p
  WHERE p.id = l.part_id AND p.track_stock AND coalesce(p.avg_cost, p.buy_price, 1) <> 0)`;
