import { integer, uuid } from '#core/db/column.ts';
import type { Database, Reader, Transaction } from '#core/db/database.ts';
import { printTables } from '#core/db/print-tables.ts';
import { countRows } from '#core/db/read-rows.ts';
import { tables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import type { Table } from '#core/db/table.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { cases } from '#core/db/tables/cases.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { paperPrints } from '#core/db/tables/paper-prints.ts';
import { pendingItemSecrets } from '#core/db/tables/pending-item-secrets.ts';
import { syncState } from '#core/db/tables/sync-state.ts';
import { users } from '#core/db/tables/users.ts';
import { stillWaiting } from '#core/files/item-secrets/refused-codes.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { unsyncedStates } from './outbox.ts';
import { readState, type SyncStateKey, writeState } from './sync-state.ts';
import type { WireRow } from './wire.ts';

// The data on this device belong to one shop. Those of another come in only once all work of the first has been sent.

/** Numbers such as `FAC-000001` are shorter. */
const ID_LENGTH = 36;

export interface UnsyncedWork {
  readonly changes: number;
  /** Photos, signatures and receipts that the server does not have. */
  readonly uploads: number;
  /** Unlock codes on their way to the server. A refused code does not count: nobody can use it. */
  readonly codes: number;
}

/** The device still holds work of another shop. */
export class ShopSwitchBlocked extends ExplainedError {
  override name = 'ShopSwitchBlocked';
  readonly tenantId: string;
  readonly work: UnsyncedWork;

  constructor(tenantId: string, work: UnsyncedWork) {
    const { changes, uploads, codes } = work;
    super(
      `ShopSwitchBlocked(${tenantId}: ${changes} changes, ${uploads + codes} uploads)`,
      'errors.client.shop_switch_blocked',
    );
    this.tenantId = tenantId;
    this.work = work;
  }
}

/** The shop that the data on this device belong to. */
export async function localDataOwner(read: Reader): Promise<string | undefined> {
  const owner = await readState(read, 'tenant_id');
  if (owner) return owner;
  const me = await readState(read, 'me');
  const userId = me && (JSON.parse(me) as WireRow).user_id;
  if (typeof userId !== 'string') return undefined;
  return (await read.first(sql`SELECT tenant_id FROM ${users} WHERE id = ${userId}`, { tenantId: uuid() }))
    ?.tenantId;
}

export async function countUnsyncedWork(read: Reader): Promise<UnsyncedWork> {
  const changes = await countRows(read, sql`${outboxOps} WHERE state IN ${unsyncedStates}`);
  return { changes, ...(await countWaitingFiles(read)) };
}

export async function countWaitingFiles(read: Reader): Promise<Omit<UnsyncedWork, 'changes'>> {
  const counts = await read.first(
    sql`SELECT (SELECT count(*) FROM ${attachments}
                WHERE upload_status = 'pending_upload' AND deleted_at IS NULL AND NOT ${ofSample}) AS uploads,
               (SELECT count(*) FROM ${pendingItemSecrets} WHERE ${stillWaiting}) AS codes`,
    { uploads: integer(), codes: integer() },
  );
  return counts!;
}

/** What belongs to a sample repair stays on this device. */
const ofSample = sql`EXISTS (SELECT 1 FROM ${cases} WHERE id = case_id AND is_demo = 1)`;

export function totalOf({ changes, uploads, codes }: UnsyncedWork): number {
  return changes + uploads + codes;
}

/** Makes the local data this shop's. Returns the shop whose data had to go, if any. */
export function claimLocalData(database: Database, tenantId: string): Promise<string | undefined> {
  return database.transaction(async (tx) => {
    // Nothing to write, so that members can take turns on a full disk.
    if ((await readState(tx, 'tenant_id')) === tenantId) return undefined;
    const owner = await localDataOwner(tx);
    const isOther = owner !== undefined && owner !== tenantId;
    if (isOther) {
      const work = await countUnsyncedWork(tx);
      if (totalOf(work) > 0) throw new ShopSwitchBlocked(owner, work);
      await eraseLocalData(tx, { tables: printTables, states: ['clock_offset_ms'] });
      // Some papers are counted by their number, which another shop gives out as well.
      await tx.run(sql`DELETE FROM ${paperPrints} WHERE length(subject_id) < ${ID_LENGTH}`);
    }
    await writeState(tx, 'tenant_id', tenantId);
    return isOther ? owner : undefined;
  });
}

interface Kept {
  readonly tables: readonly Table[];
  /** Entries of the sync's memory. */
  readonly states: readonly SyncStateKey[];
}

/** Deletes every row on this device, but for what is `kept`. */
export async function eraseLocalData(
  tx: Transaction,
  kept: Kept = { tables: [], states: [] },
): Promise<void> {
  const others = tables.filter((table) => table.name !== syncState.name && !kept.tables.includes(table));
  await tx.batch([
    ...others.map((table) => sql`DELETE FROM ${table}`),
    sql`DELETE FROM ${syncState} WHERE key NOT IN ${kept.states}`,
    // The device counts as new: operations are numbered from 1 again.
    sql`DELETE FROM sqlite_sequence`,
  ]);
}
