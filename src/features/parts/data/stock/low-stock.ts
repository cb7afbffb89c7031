import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { type Portion, readPortion } from '#core/db/portion.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import { figureQuery, figureQueryBy } from '#core/shop/figure-query.ts';
import type { OfShop, Viewer } from '#core/shop/viewer.ts';
import { type PartSummary, readParts } from '../catalogue/part-summary.ts';
import { atLevel } from './stock-level.ts';

const runningLow = sql`p.is_active AND (${atLevel.low} OR ${atLevel.out})`;

/** How many parts are low or out of stock. 0 for members who may not see parts. */
export const lowStockCountProvider = figureQuery('lowStockCount', 0, countLowStock, {
  needsOneOf: ['parts.view'],
});

export function countLowStock(read: Reader, { tenantId }: OfShop): Promise<number> {
  return countRows(read, sql`${parts} p WHERE ${liveRowsOf(tenantId, 'p')} AND ${runningLow}`);
}

/**
 * The parts to order first: those out of stock, then those furthest below their alert threshold. Undefined for members
 * who may not see parts.
 */
export const lowStockProvider = figureQueryBy('lowStock', undefined, readLowStock, {
  needsOneOf: ['parts.view'],
});

export function readLowStock(read: Reader, viewer: Viewer, limit: number): Promise<Portion<PartSummary>> {
  const all = sql`SELECT p.id FROM ${parts} p WHERE ${liveRowsOf(viewer.tenantId, 'p')} AND ${runningLow}`;
  const by = sql`${atLevel.out} DESC,
    iif(p.alert_threshold > 0, 1.0 * (p.qty_cache - p.reserved_qty_cache) / p.alert_threshold, 0), p.name`;
  return readPortion(read, { all, by, limit }, (first) => readParts(read, viewer, first));
}
