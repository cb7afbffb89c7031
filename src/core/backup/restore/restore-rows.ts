import { isJsonObject } from '#core/data/json.ts';
import { linesOf } from '#core/data/lines-of.ts';
import type { Transaction } from '#core/db/database.ts';
import { tables } from '#core/db/schema.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { sqlName, type Table } from '#core/db/table.ts';
import { downloadCache } from '#core/db/tables/download-cache.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { reservedReferences } from '#core/db/tables/reserved-references.ts';
import { uploadQueue } from '#core/db/tables/upload-queue.ts';
import { upgradeOfRows } from '#core/db/upgrade.ts';
import { closeWaiting, latestOperation } from '#core/sync/outbox.ts';
import { addReshapeTables } from '#core/sync/pull/reshape-tables.ts';
import { readState, type SyncStateKey, writeStates } from '#core/sync/sync-state.ts';
import type { ZippedFile } from '#core/zip/read-zip.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { BackupException } from '../backup-exception.ts';
import { backupTables, rowFile } from '../backup-tables.ts';
import type { CheckedArchive } from './checked-archive.ts';

const ROWS_AT_ONCE = 500;

/** What this device knows of itself and its clock, if only that it knows nothing yet. */
const ownStates: readonly SyncStateKey[] = ['tenant_id', 'clock_offset_ms', 'server_time', 'photo_cache_mb'];
/** Its files, and the numbers that the server set aside for it. Of those for the other device, more may be in use since. */
const ownTables: readonly Table[] = [downloadCache, reservedReferences];
/** A copy that the other device had begun. */
const foreignStates: readonly SyncStateKey[] = ['snapshot_id', 'snapshot_begun'];

/** Puts the rows of a backup in place of all that are here. */
export async function restoreRows(tx: Transaction, { files, manifest }: CheckedArchive): Promise<void> {
  const own = await Promise.all(ownStates.map(async (key) => [key, await readState(tx, key)] as const));
  const isReplaced = (table: Table) => !ownTables.includes(table);
  await tx.batch(tables.filter(isReplaced).map((table) => sql`DELETE FROM ${table}`));
  for (const table of backupTables.filter(isReplaced)) {
    const file = files.get(rowFile(table));
    if (file) await restoreTable(tx, table, file, manifest.tenantId);
  }
  // Only this device has those files: they make no room for others.
  await tx.run(
    sql`DELETE FROM ${downloadCache}
        WHERE variant = 'full' AND attachment_id IN (SELECT attachment_id FROM ${uploadQueue})`,
  );
  await closeWaiting(tx);
  const { steps, changed } = upgradeOfRows(manifest.schemaVersion);
  for (const step of steps) await tx.run(new Sql(step));
  // Unlock codes are in no backup.
  await addReshapeTables(tx, [...changed, itemSecrets.name]);
  await writeStates(tx, {
    ...Object.fromEntries(own),
    restored_seq: await latestOperation(tx),
    ...Object.fromEntries(foreignStates.map((key) => [key, undefined])),
  });
}

/** The rows of a table. Those that cannot be, no app has written. */
async function restoreTable(
  tx: Transaction,
  table: Table,
  file: ZippedFile,
  tenantId: string,
): Promise<void> {
  try {
    await insertRows(tx, table, file, tenantId);
  } catch (error) {
    const isImpossible = error instanceof SyntaxError || /constraint|mismatch/i.test(String(error));
    throw isImpossible ? new BackupException('corrupt', String(error)) : error;
  }
}

async function insertRows(tx: Transaction, table: Table, file: ZippedFile, tenantId: string): Promise<void> {
  const known = new Set(Object.entries(table.columns).map(([field, column]) => sqlName(field, column)));
  let rows: Sql[] = [];
  for await (const line of linesOf(file.content())) {
    const row = rowIn(line);
    // Another shop's have no place here, whoever put them in.
    if (table.sync && row.tenant_id !== tenantId) continue;
    rows.push(insertStored(table, known, row));
    if (rows.length < ROWS_AT_ONCE) continue;
    await tx.batch(rows);
    rows = [];
  }
  await tx.batch(rows);
}

function rowIn(line: string): Record<string, SqlValue> {
  const row: unknown = JSON.parse(line);
  const isStored = (value: unknown) => value === null || typeof value === 'string' || Number.isFinite(value);
  if (isJsonObject(row) && Object.values(row).every(isStored)) return row as Record<string, SqlValue>;
  throw new SyntaxError('a line that is no row');
}

/** A row as it was stored, but for columns that are no more. Its names come from outside. */
function insertStored(
  table: Table,
  known: ReadonlySet<string>,
  row: Readonly<Record<string, SqlValue>>,
): Sql {
  const names = Object.keys(row).filter((name) => known.has(name));
  const columns = new Sql(names.map((name) => `"${name}"`).join(', '));
  return sql`INSERT INTO ${table} (${columns}) VALUES ${names.map((name) => row[name]!)}`;
}
