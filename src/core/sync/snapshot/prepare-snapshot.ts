import { nothingIfUnknown } from '#core/api/api-error.ts';
import type { Database } from '#core/db/database.ts';
import { syncedTables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { meetServer } from '../pull/pull.ts';
import { unsentRows } from '../pull/unsent-rows.ts';
import type { SnapshotInfo } from '../sync-messages.ts';
import { readState, writeState, writeStates } from '../sync-state.ts';
import type { SnapshotContext } from './load-snapshot.ts';

const POLL_MS = 2000;
const PATIENCE_MS = 180_000;

/**
 * Has the server prepare a copy of the shop, or finds the one that was begun earlier. If that is gone, it asks for another,
 * once. Undefined when the server cannot make one, or takes too long.
 */
export async function prepareSnapshot(context: SnapshotContext): Promise<SnapshotInfo | undefined> {
  const { api, database, clock } = context;
  const deadline = clock.now() + PATIENCE_MS;
  let id = await readState(database, 'snapshot_id');
  let mayAskAgain = true;
  for (;;) {
    const info = await (id === undefined ? api.createSnapshot() : api.getSnapshot(id)).catch(
      nothingIfUnknown,
    );
    if (info?.status === 'ready') {
      if (info.snapshotId !== id) await writeState(database, 'snapshot_id', info.snapshotId);
      return info;
    }
    if (!info || info.status === 'failed' || info.status === 'expired') {
      const wasUnknown = !info && id === undefined;
      await forgetSnapshot(database);
      if (wasUnknown || !mayAskAgain) return undefined;
      mayAskAgain = false;
      id = undefined;
      // The copy may be gone because the member's rights have changed. Then the next one follows the new rights.
      await meetServer(context);
      continue;
    }
    if (info.snapshotId !== id) await writeState(database, 'snapshot_id', info.snapshotId);
    id = info.snapshotId;
    if (clock.now() > deadline) {
      await forgetSnapshot(database);
      return undefined;
    }
    await new Promise((resolve) => setTimeout(resolve, POLL_MS));
  }
}

/**
 * Gives up a copy, and deletes the rows that were taken from it: a later copy does not tell which of them the shop has deleted
 * since. Work that the server does not have stays.
 */
export function forgetSnapshot(database: Database): Promise<void> {
  return database.transaction(async (tx) => {
    if (await readState(tx, 'snapshot_begun')) {
      await tx.batch(syncedTables.map((table) => sql`DELETE FROM ${table} WHERE id NOT IN (${unsentRows})`));
    }
    await writeStates(tx, { snapshot_begun: undefined, snapshot_id: undefined });
  });
}
