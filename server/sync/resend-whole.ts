import { uuid } from '#core/db/column.ts';
import { syncedTables } from '#core/db/schema.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { type SyncedTable, sqlName } from '#core/db/table.ts';
import type { ShopWriter } from '../store/shop-writer.ts';

/** Sends everything that belongs to some rows to the devices again, because other members may see them from now on. */
export async function resendWhole(
  shop: ShopWriter,
  parent: SyncedTable,
  parentIds: readonly string[],
): Promise<void> {
  for (const table of syncedTables) {
    const { scope } = table.sync;
    if (typeof scope !== 'object' || scope.parent !== parent.name) continue;
    const link = new Sql(sqlName(scope.via));
    const rows = await shop.tx.all(
      sql`SELECT id FROM ${table} WHERE ${link} IN ${parentIds} AND deleted_at IS NULL`,
      { id: uuid() },
    );
    if (rows.length === 0) continue;
    const ids = rows.map(({ id }) => id);
    for (const id of ids) await shop.resend(table, id);
    await resendWhole(shop, table, ids);
  }
}
