import { currentPermissionsProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sampleRows } from '#core/db/sample-rows.ts';
import { sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import { liveBy, service } from '#core/providers/index.ts';
import { type PartSummary, readParts } from '../catalogue/part-summary.ts';
import { type PartViewer, partViewerProvider } from '../catalogue/part-viewer.ts';
import { isAtLevel } from './stock-level.ts';

const viewerOfStockProvider = service('viewerOfStock', (ref) =>
  ref.watch(currentPermissionsProvider).has('parts.view') ? ref.watch(partViewerProvider) : undefined,
);

const isLow = sql`p.is_active AND (${isAtLevel.low} OR ${isAtLevel.out})`;

/** How many parts are running out or gone; none for somebody who may not see them. */
export const lowStockCountProvider = liveBy('lowStockCount', viewerOfStockProvider, 0, (ref, { tenantId }) =>
  ref.watch(appDatabaseProvider).watch((read) => countLowStock(read, tenantId)),
);

export function countLowStock(read: Reader, tenantId: string): Promise<number> {
  return countRows(read, sql`${parts} p WHERE ${liveRowsOf(tenantId, 'p')} AND ${isLow}`);
}

/**
 * The parts to order first: those that are gone, then those furthest below what the shop wants. Nothing for somebody who
 * may not see them.
 */
export const lowStockProvider = liveBy<PartViewer, PartSummary[] | undefined>(
  'lowStock',
  viewerOfStockProvider,
  undefined,
  (ref, viewer) => ref.watch(appDatabaseProvider).watch((read) => listLowStock(read, viewer)),
);

export function listLowStock(read: Reader, viewer: PartViewer, limit = 10): Promise<PartSummary[]> {
  return readParts(
    read,
    viewer,
    sql`SELECT p.id FROM ${parts} p
        WHERE ${liveRowsOf(viewer.tenantId, 'p')} AND ${isLow} AND p.id NOT IN (${sampleRows})
        ORDER BY ${isAtLevel.out} DESC,
          iif(p.alert_threshold > 0, 1.0 * (p.qty_cache - p.reserved_qty_cache) / p.alert_threshold, 0), p.name
        LIMIT ${limit}`,
  );
}
