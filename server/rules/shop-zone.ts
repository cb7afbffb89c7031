import { sql } from '#core/db/sql.ts';
import { type Zone, zoneOf } from '#core/time/zone.ts';
import { shops } from '../store/server-tables.ts';
import type { ShopWriter } from '../store/shop-writer.ts';

export async function readZone({ tx, tenantId }: ShopWriter): Promise<Zone> {
  const shop = await tx.first(sql`SELECT timezone FROM ${shops} WHERE id = ${tenantId}`, {
    timezone: shops.columns.timezone,
  });
  return zoneOf(shop?.timezone);
}
