import { sql } from '#core/db/sql.ts';
import type { ServerContext } from '../context.ts';
import { shopVersions } from '../store/server-tables.ts';

/** Lets the devices of a shop fetch what came about without a request of theirs. */
export async function tellDevices({ database, channels }: ServerContext, tenantId: string): Promise<void> {
  const shop = await database.first(
    sql`SELECT * FROM ${shopVersions} WHERE tenant_id = ${tenantId}`,
    shopVersions,
  );
  if (shop) channels.nudge(tenantId, shop.version, undefined);
}
