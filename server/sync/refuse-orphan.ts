import { syncedTableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { referencesIn } from '#core/sync/wire.ts';
import { Refusal } from '../http/refusal.ts';
import { operations } from '../store/server-tables.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import type { PushOperation } from './operation.ts';

/**
 * Refuses a row that belongs to one which was refused before, such as a deposit for a repair that was given up. A row that only
 * names such a one is taken: a sale counts without its customer.
 */
export async function refuseOrphan(
  shop: ShopWriter,
  { entity, changes }: PushOperation,
  action: readonly PushOperation[],
): Promise<void> {
  const table = syncedTableNamed(entity);
  const needed = table ? referencesIn(table, changes, { needs: true }) : [];
  if (needed.length === 0) return;
  const refused = await shop.tx.all(
    sql`SELECT * FROM ${operations} WHERE tenant_id = ${shop.tenantId} AND status <> 'applied'
          AND operation ->> 'entity_id' IN ${needed} AND operation ->> 'op' = 'create'`,
    operations,
  );
  for (const { operation } of refused) {
    const { entity: name, entity_id: id } = JSON.parse(operation) as PushOperation;
    const itsTable = syncedTableNamed(name);
    const isMadeNow = action.some((other) => other.op === 'create' && other.entity_id === id);
    if (itsTable && !isMadeNow && !(await shop.read(itsTable, id)))
      throw new Refusal(422, 'sync_dependency_rejected');
  }
}
