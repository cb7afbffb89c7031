import { integer, uuid } from '#core/db/column.ts';
import type { Database, Reader, Transaction } from '#core/db/database.ts';
import { tables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { pendingItemSecrets } from '#core/db/tables/pending-item-secrets.ts';
import { syncState } from '#core/db/tables/sync-state.ts';
import { unsyncedStates } from './outbox.ts';
import { readState, type SyncStateKey, writeState } from './sync-state.ts';
import type { WireRow } from './wire.ts';

// The data on this device belong to one shop. Another shop's come in only once nothing of the first is left to send.

export interface UnsyncedWork {
  readonly changes: number;
  /** Photos, signatures, receipts and unlock codes that the server does not have. */
  readonly uploads: number;
}

/** The device still holds work of another shop. */
export class ShopSwitchBlocked extends Error {
  override name = 'ShopSwitchBlocked';
  readonly catalogueKey = 'errors.client.shop_switch_blocked';
  readonly tenantId: string;
  readonly work: UnsyncedWork;

  constructor(tenantId: string, work: UnsyncedWork) {
    super(`ShopSwitchBlocked(${tenantId}: ${work.changes} changes, ${work.uploads} uploads)`);
    this.tenantId = tenantId;
    this.work = work;
  }
}

/** Whose data they are. */
export async function localDataOwner(read: Reader): Promise<string | undefined> {
  const owner = await readState(read, 'tenant_id');
  if (owner) return owner;
  const me = await readState(read, 'me');
  const userId = me && (JSON.parse(me) as WireRow).user_id;
  if (typeof userId !== 'string') return undefined;
  return (await read.first(sql`SELECT tenant_id FROM users WHERE id = ${userId}`, { tenantId: uuid() }))
    ?.tenantId;
}

export async function countUnsyncedWork(read: Reader): Promise<UnsyncedWork> {
  const counts = await read.first(
    sql`SELECT (SELECT count(*) FROM ${outboxOps} WHERE state IN ${unsyncedStates}) AS changes,
               (SELECT count(*) FROM ${attachments} WHERE upload_status = 'pending_upload' AND deleted_at IS NULL)
                 + (SELECT count(*) FROM ${pendingItemSecrets}) AS uploads`,
    { changes: integer(), uploads: integer() },
  );
  return counts ?? { changes: 0, uploads: 0 };
}

/** Makes the local data this shop's. Answers the shop whose data had to go, if any. */
export function claimLocalData(database: Database, tenantId: string): Promise<string | undefined> {
  return database.transaction(async (tx) => {
    const owner = await localDataOwner(tx);
    const isOther = owner !== undefined && owner !== tenantId;
    if (isOther) {
      const work = await countUnsyncedWork(tx);
      if (work.changes + work.uploads > 0) throw new ShopSwitchBlocked(owner, work);
      await eraseLocalData(tx, ['clock_offset_ms']);
    }
    await writeState(tx, 'tenant_id', tenantId);
    return isOther ? owner : undefined;
  });
}

/** Deletes every row on this device, but for the named entries of the sync's memory. */
export async function eraseLocalData(tx: Transaction, keep: readonly SyncStateKey[] = []): Promise<void> {
  const others = tables.filter((table) => table.name !== syncState.name);
  await tx.batch([
    ...others.map((table) => sql`DELETE FROM ${table}`),
    sql`DELETE FROM ${syncState} WHERE key NOT IN ${keep}`,
  ]);
}
