/*
 * Looks up the time zone of a tenant, whose id is also the id of its row in `shops`.
 */
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { type Zone, zoneOf } from '#core/time/zone.ts';
import { shops } from '../store/server-tables.ts';

export async function readZone({ tx, tenantId }: { tx: Reader; tenantId: string }): Promise<Zone> {
  const shop = await tx.first(
    sql`SELECT timezone FROM ${shops} WHERE id = ${tenantId}`,
    pick(shops, 'timezone'),
  );
  // Without such a row, `zoneOf` gets undefined.
  return zoneOf(shop?.timezone);
}
