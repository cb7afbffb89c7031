import { readObject } from '#core/data/json.ts';
import { sql } from '#core/db/sql.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import type { ShopWriter } from './shop-writer.ts';

/** Changes some settings of a shop. Its devices get them with the next sync. */
export async function changeSettings(
  shop: ShopWriter,
  section: string,
  changes: Readonly<Record<string, unknown>>,
): Promise<void> {
  const [row] = await shop.find(tenantSettings, sql`section = ${section}`);
  const values = JSON.stringify({ ...readObject(row?.values), ...changes });
  if (row) await shop.updateIfChanged(tenantSettings, row, { values });
  else await shop.create(tenantSettings, { section, values });
}
