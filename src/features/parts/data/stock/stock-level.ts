import { type Sql, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import type { parts } from '#core/db/tables/parts.ts';

/** Whether there is enough of a part. What is reserved for repairs is not there any more. */
export type StockLevel = 'ok' | 'low' | 'out';

type Stock = Pick<Row<typeof parts>, 'trackStock' | 'qtyCache' | 'reservedQtyCache' | 'alertThreshold'>;

export function availableQty({ qtyCache, reservedQtyCache }: Stock): number {
  return qtyCache - reservedQtyCache;
}

/** A part whose stock nobody counts has no level. One with the threshold 0 is never low, only ever gone. */
export function stockLevelOf(part: Stock): StockLevel | undefined {
  if (!part.trackStock) return undefined;
  const available = availableQty(part);
  if (available <= 0) return 'out';
  return available <= part.alertThreshold ? 'low' : 'ok';
}

/** The level of a part as a condition on the parts `p`. */
export const atLevel: Readonly<Record<StockLevel, Sql>> = {
  out: sql`p.track_stock AND p.qty_cache - p.reserved_qty_cache <= 0`,
  low: sql`p.track_stock AND p.qty_cache - p.reserved_qty_cache BETWEEN 1 AND p.alert_threshold`,
  ok: sql`p.track_stock AND p.qty_cache - p.reserved_qty_cache > max(p.alert_threshold, 0)`,
};
