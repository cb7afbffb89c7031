import { appDatabaseProvider } from '#core/db/app-database.ts';
import { printTables } from '#core/db/print-tables.ts';
import { tables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import type { Table } from '#core/db/table.ts';
import { downloadCache } from '#core/db/tables/download-cache.ts';
import { reservedReferences } from '#core/db/tables/reserved-references.ts';
import { syncState } from '#core/db/tables/sync-state.ts';
import { live, service } from '#core/providers/index.ts';
import { sendWhatWaits } from './send-what-waits.ts';
import { syncEngineProvider } from './sync-providers.ts';
import { readState, type SyncStateKey } from './sync-state.ts';

/**
 * How far the copy of the shop has come. Everything else that the sync remembers, such as the numbers already given out,
 * stays.
 */
const progress: readonly SyncStateKey[] = [
  'pull_cursor',
  'snapshot_status',
  'snapshot_id',
  'snapshot_begun',
  'last_push_at',
  'last_pull_at',
  'last_success_at',
  'server_issues_count',
];

/**
 * Numbers that were given out must not be given out again. Files stay on the disk, and their list says which to delete when it
 * fills up. What was printed is known to this device alone.
 */
const kept: readonly Table[] = [syncState, reservedReferences, downloadCache, ...printTables];

/** Whether the server has a copy of what would be erased. */
export const localDataResetAvailableProvider = live('localDataResetAvailable', (ref) =>
  ref
    .watch(appDatabaseProvider)
    .watch(async (read) => (await readState(read, 'last_success_at')) !== undefined),
);

/** Copies the shop to this device anew. `prepare` sends what waits; `reset` then erases everything, and begins the new copy. */
export const localDataResetProvider = service('localDataReset', (ref) => ({
  prepare: () => sendWhatWaits(ref),
  async reset(): Promise<void> {
    const engine = ref.read(syncEngineProvider);
    const erased = tables.filter((table) => !kept.includes(table));
    await engine.between(() =>
      ref
        .read(appDatabaseProvider)
        .batch([
          ...erased.map((table) => sql`DELETE FROM ${table}`),
          sql`DELETE FROM ${syncState} WHERE key IN ${progress}`,
        ]),
    );
    void engine.requestSync();
  },
}));
