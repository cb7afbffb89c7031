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

/** Ids are unique across tables, so nobody has to say which table a column points to. */
const owners = joined(
  syncedTables.map((table) => sql`SELECT id, tenant_id FROM ${table} JOIN named USING (id)`),
  ' UNION ',
);

/**
 * No row of a shop points into another shop, whatever a device asks for. The device itself may be known in both, as its owner
 * works there: it names itself for the register that is its own.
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

/** Those of the ids that are another shop's. */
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
