import { isJsonObject, type JsonObject } from '#core/data/json.ts';
import { uuid } from '#core/db/column.ts';
import type { Database, Reader, Transaction } from '#core/db/database.ts';
import { syncedTableNamed, syncedTables } from '#core/db/schema.ts';
import { joined, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import type { FileStore } from '#platform/file-store.ts';
import { openWorker } from '#platform/run-in-worker.ts';
import { applyPage } from '../pull/apply-page.ts';
import { unsentRows } from '../pull/unsent-rows.ts';
import { writeState } from '../sync-state.ts';
import type { WireRow } from '../wire.ts';
import type { SnapshotContext } from './load-snapshot.ts';
import { packedLines } from './packed-lines.ts';

/** The file is not what the server made. */
export class SnapshotDamagedError extends Error {
  override name = 'SnapshotDamagedError';
}

type RowsByTable = Record<string, WireRow[]>;

/** Stores the rows of the file, some thousand at a time. `version` is the shop's version when the file was made. */
export async function importSnapshot(
  context: SnapshotContext,
  name: string,
  version: number | undefined,
): Promise<void> {
  const { database, files, clock, skipped } = context;
  await writeState(database, 'snapshot_begun', 'true');
  const missing = await idsUpTo(database, version);
  for await (const changes of oneAhead(batchesIn(files, name))) {
    const store = async (tx: Transaction) => {
      const page = { changes: await withoutOlder(tx, changes, version), tombstones: {}, evictions: {} };
      await applyPage(tx, page, { now: clock.now(), skipped });
    };
    await database.transaction(store, { moreFollows: true });
    for (const { id } of Object.values(changes).flat()) missing.delete(String(id));
  }
  await removeRows(database, [...missing]);
}

/**
 * Leaves out rows that this device has changed since the file was made. The server has taken those changes, so the next pull
 * brings them; until then, somebody would see their own work undone, and undo it for all with their next change.
 */
async function withoutOlder(
  read: Reader,
  changes: RowsByTable,
  version: number | undefined,
): Promise<RowsByTable> {
  if (version === undefined) return changes;
  const later = await read.all(
    sql`SELECT DISTINCT entity_id FROM ${outboxOps} WHERE state = 'applied' AND server_version > ${version}`,
    pick(outboxOps, 'entityId'),
  );
  if (later.length === 0) return changes;
  const ids = new Set(later.map(({ entityId }) => entityId));
  return Object.fromEntries(
    Object.entries(changes).map(([name, rows]) => [name, rows.filter(({ id }) => !ids.has(String(id)))]),
  );
}

/** The rows that this device already had when the file was made. Those missing in the file have been deleted since. */
async function idsUpTo(database: Database, version: number | undefined): Promise<Set<string>> {
  if (version === undefined) return new Set();
  const tables = syncedTables.map((table) => sql`SELECT id FROM ${table} WHERE sync_version <= ${version}`);
  return new Set((await database.all(joined(tables, ' UNION '), { id: uuid() })).map(({ id }) => id));
}

async function removeRows(database: Database, ids: readonly string[]): Promise<void> {
  if (ids.length === 0) return;
  await database.batch(
    syncedTables.map((table) => sql`DELETE FROM ${table} WHERE id IN ${ids} AND id NOT IN (${unsentRows})`),
  );
}

/** Prepares the next batch while the database writes the last one. */
async function* oneAhead<T>(batches: AsyncGenerator<T, void>): AsyncGenerator<T> {
  let next = batches.next();
  try {
    for (;;) {
      const batch = await next;
      if (batch.done) return;
      next = batches.next();
      // A failure is reported when it is this batch's turn, so it must not count as unhandled before.
      next.catch(() => {});
      yield batch.value;
    }
  } finally {
    void batches.return();
  }
}

async function* batchesIn(files: FileStore, name: string): AsyncGenerator<RowsByTable, void> {
  const file = await files.read(name);
  if (!file) throw new SnapshotDamagedError('missing');
  const unpack = typeof Worker === 'undefined' ? packedLines : unpackInWorker;
  const unpacked = unpack(file);
  try {
    for (;;) {
      const { value: lines } = await unpacked.next().catch((error: unknown) => {
        throw new SnapshotDamagedError(String(error));
      });
      if (!lines) return;
      yield rowsIn(lines);
    }
  } finally {
    await unpacked.return();
  }
}

/** In a worker, as unpacking a whole shop would freeze the page. */
async function* unpackInWorker(file: Uint8Array): AsyncGenerator<string[], void> {
  const { ask, end } = openWorker(
    new Worker(new URL('./unpacking-worker.ts', import.meta.url), { type: 'module' }),
  );
  try {
    let lines = await ask<string[] | undefined>(file);
    while (lines) {
      yield lines;
      lines = await ask(undefined);
    }
  } finally {
    end();
  }
}

function rowsIn(lines: readonly string[]): RowsByTable {
  const rows: RowsByTable = {};
  for (const line of lines) {
    const { t: table, r: row } = objectIn(line);
    if (typeof table !== 'string') throw new SnapshotDamagedError('a row without a table');
    // A table that this version of the app does not know yet.
    if (!syncedTableNamed(table)) continue;
    if (!isJsonObject(row)) throw new SnapshotDamagedError(`${table}: no row`);
    rows[table] ??= [];
    rows[table].push(row as WireRow);
  }
  return rows;
}

function objectIn(line: string): JsonObject {
  try {
    const object: unknown = JSON.parse(line);
    if (isJsonObject(object)) return object;
  } catch {
    // Not even JSON.
  }
  throw new SnapshotDamagedError('a line that is no object');
}
