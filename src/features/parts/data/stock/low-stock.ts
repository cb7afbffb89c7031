import { currentPermissionsProvider, syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { integer } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import { liveBy, service } from '#core/providers/index.ts';
import { isAtLevel } from './stock-level.ts';

const viewedShopProvider = service('shopOfViewedParts', (ref) =>
  ref.watch(currentPermissionsProvider).has('parts.view')
    ? ref.watch(syncSessionProvider)?.tenantId
    : undefined,
);

/** How many parts are running out or gone; none for somebody who may not see them. */
export const lowStockCountProvider = liveBy('lowStockCount', viewedShopProvider, 0, (ref, tenantId) =>
  ref.watch(appDatabaseProvider).watch((read) => countLowStock(read, tenantId)),
);

export async function countLowStock(read: Reader, tenantId: string): Promise<number> {
  const row = await read.first(
    sql`SELECT count(*) AS n FROM ${parts} p
        WHERE ${liveRowsOf(tenantId, 'p')} AND p.is_active AND (${isAtLevel.low} OR ${isAtLevel.out})`,
    { n: integer() },
  );
  return row?.n ?? 0;
}
