import { type Sql, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import type { parts } from '#core/db/tables/parts.ts';

/** Whether there are enough pieces of a part. Pieces reserved for repairs do not count. */
export type StockLevel = 'ok' | 'low' | 'out';

type Stock = Pick<Row<typeof parts>, 'trackStock' | 'qtyCache' | 'reservedQtyCache' | 'alertThreshold'>;

export function availableQty({ qtyCache, reservedQtyCache }: Stock): number {
  return qtyCache - reservedQtyCache;
}

/** The stock level of a part. Undefined if its stock is not counted. With a threshold of 0, a part is never `low`. */
export function stockLevelOf(part: Stock): StockLevel | undefined {
  if (!part.trackStock) return undefined;
  const available = availableQty(part);
  if (available <= 0) return 'out';
  return available <= part.alertThreshold ? 'low' : 'ok';
}

/** The same as conditions on the parts `p`. */
export const atLevel: Readonly<Record<StockLevel, Sql>> = {
  out: sql`p.track_stock AND p.qty_cache - p.reserved_qty_cache <= 0`,
  low: sql`p.track_stock AND p.qty_cache - p.reserved_qty_cache BETWEEN 1 AND p.alert_threshold`,
  ok: sql`p.track_stock AND p.qty_cache - p.reserved_qty_cache > max(p.alert_threshold, 0)`,
};
