import { uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { syncedTables } from '#core/db/schema.ts';
import { joined, sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { referencesIn } from '#core/sync/wire.ts';
import { Refusal } from '../http/refusal.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import type { PushOperation } from './operation.ts';

type Named = Pick<PushOperation, 'changes' | 'user_id'> & Partial<Pick<PushOperation, 'device_id'>>;

/** Ids are unique across tables, so all tables can be searched at once. */
const owners = joined(
  syncedTables.map((table) => sql`SELECT id, tenant_id FROM ${table} JOIN named USING (id)`),
  ' UNION ',
);

/**
 * Refuses changes that refer to rows of another shop. The device's own id is allowed, because a device can belong to
 * two shops of the same owner.
 */
export async function refuseForeignRows(
  { tx, tenantId }: ShopWriter,
  table: SyncedTable,
  { changes, user_id: userId, device_id: deviceId }: Named,
): Promise<void> {
  const named = [...referencesIn(table, changes), userId].filter((id) => id !== deviceId);
  const foreign = await foreignAmong(tx, tenantId, named);
  if (foreign.size > 0) throw new Refusal(422, 'validation_failed', { detail: 'unknown reference' });
}

/** Those of the ids that belong to another shop. */
export async function foreignAmong(
  read: Reader,
  tenantId: string,
  ids: readonly string[],
): Promise<ReadonlySet<string>> {
  const foreign = await read.all(
    sql`WITH named AS (SELECT value AS id FROM json_each(${JSON.stringify(ids)}))
        SELECT id FROM (${owners}) WHERE tenant_id <> ${tenantId}`,
    { id: uuid() },
  );
  return new Set(foreign.map(({ id }) => id));
}
