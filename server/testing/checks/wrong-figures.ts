/*
 * Marks every row of every synced table as touched, lets the rules settle them all, and reports
 * the rows that got a newer sync version, since figures that were already right should give the
 * rules nothing to write.
 */
import type { Database } from '#core/db/database.ts';
import { syncedTables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { type Rule, settle } from '../../rules/settle.ts';
import { ShopWriter } from '../../store/shop-writer.ts';
import { currentVersion } from '../../sync/pull.ts';

/** Rows whose figures change when all of them are calculated again. */
export function wrongFigures(
  database: Database,
  tenantId: string,
  rules: readonly Rule[],
): Promise<string[]> {
  return database.transaction(async (tx) => {
    // Must be read before settling: it separates rows that were already there from those that the
    // rules write.
    const before = await currentVersion(tx, tenantId);
    const shop = new ShopWriter(tx, tenantId, 0);
    for (const table of syncedTables) {
      const rows = await shop.find(table, sql`1`);
      shop.touched.set(table.name, new Set(rows.map((row) => String(row.id))));
    }
    await settle(shop, rules);
    const faults: string[] = [];
    for (const table of syncedTables) {
      const changed = await shop.find(table, sql`sync_version > ${before}`);
      faults.push(...changed.map((row) => `wrong figures: ${table.name} ${JSON.stringify(row)}`));
    }
    return faults;
  });
}
