/*
 * Loads the row of one tenant from the shops table and reduces it to the values that message texts
 * need.
 */
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { zoneOf } from '#core/time/zone.ts';
import type { MessageShop } from '#features/messages/data/index.ts';
import { shops } from '../store/server-tables.ts';

/** What messages to customers need to know of their shop. */
export async function readMessageShop(
  read: Reader,
  tenantId: string,
  trackingOrigin: string,
): Promise<MessageShop> {
  const shop = await read.first(sql`SELECT * FROM ${shops} WHERE id = ${tenantId}`, shops);
  // A missing row gives an empty name and no locale instead of an error.
  const { name = '', locale, timezone } = shop ?? {};
  return { tenantId, name, locale, zone: zoneOf(timezone), trackingOrigin };
}
