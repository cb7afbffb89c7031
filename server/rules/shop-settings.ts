/*
 * Merges the stored settings sections of a shop into one settings object.
 */
import { sql } from '#core/db/sql.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import { mergeSettings, type TenantSettings } from '#core/settings/tenant-settings.ts';
import type { ShopWriter } from '../store/shop-writer.ts';

export async function readSettings(shop: ShopWriter): Promise<TenantSettings> {
  // The condition `1` holds for every row, so nothing is filtered out here.
  const sections = await shop.find(tenantSettings, sql`1`);
  return mergeSettings(sections.map(({ values }) => values));
}
