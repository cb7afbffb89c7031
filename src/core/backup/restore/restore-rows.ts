import { isJsonObject } from '#core/data/json.ts';
import { linesOf } from '#core/data/lines-of.ts';
import type { Transaction } from '#core/db/database.ts';
import { printTables } from '#core/db/print-tables.ts';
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
import { countsWithoutRange, skipLostNumbers } from '#core/sync/reference-numbers.ts';
import { readState, type SyncStateKey, writeStates } from '#core/sync/sync-state.ts';
import type { ZippedFile } from '#core/zip/read-zip.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { BackupException } from '../backup-exception.ts';
import { backupTables, rowFile } from '../backup-tables.ts';
import type { CheckedArchive } from './checked-archive.ts';

const ROWS_AT_ONCE = 500;

/** What this device knows of itself and its clock. It stays, even where it is still empty. */
const ownStates: readonly SyncStateKey[] = ['tenant_id', 'clock_offset_ms', 'server_time', 'photo_cache_mb'];
/**
 * This device's files, what it has printed, and the numbers that the server has reserved for it. Those in the backup belong to
 * the other device, which may have used more of them since.
 */
const ownTables: readonly Table[] = [downloadCache, reservedReferences, ...printTables];
/** A first copy that the other device had begun. */
const foreignStates: readonly SyncStateKey[] = ['snapshot_id', 'snapshot_begun'];

/** Replaces all rows on this device with those of a backup. */
export async function restoreRows(
  tx: Transaction,
  { files, manifest }: CheckedArchive,
  now: number,
): Promise<void> {
  const own = await Promise.all(ownStates.map(async (key) => [key, await readState(tx, key)] as const));
  const counts = await countsWithoutRange(tx);
  const isReplaced = (table: Table) => !ownTables.includes(table);
  await tx.batch(tables.filter(isReplaced).map((table) => sql`DELETE FROM ${table}`));
  for (const table of backupTables.filter(isReplaced)) {
    const file = files.get(rowFile(table));
    if (file) await restoreTable(tx, table, file, manifest.tenantId);
  }
  // This device has the only copy of files that were never sent, so they must not be deleted to make room.
  await tx.run(
    sql`DELETE FROM ${downloadCache}
        WHERE variant = 'full' AND attachment_id IN (SELECT attachment_id FROM ${uploadQueue})`,
  );
  await closeWaiting(tx);
  const { steps, changed } = upgradeOfRows(manifest.schemaVersion);
  for (const step of steps) await tx.run(new Sql(step));
  // Backups do not contain unlock codes, so they are fetched again.
  await addReshapeTables(tx, [...changed, itemSecrets.name]);
  await writeStates(tx, {
    ...Object.fromEntries(own),
    restored_seq: await latestOperation(tx),
    ...Object.fromEntries(foreignStates.map((key) => [key, undefined])),
  });
  await skipLostNumbers(tx, counts, now - manifest.createdAt);
}

/** Restores one table. Rows that break its rules were not written by the app. */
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
    // Rows of another shop are ignored, however they got into the file.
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

/**
 * Inserts a row in stored form, without columns that no longer exist. The names come from a file, so only known ones are used.
 */
function insertStored(
  table: Table,
  known: ReadonlySet<string>,
  row: Readonly<Record<string, SqlValue>>,
): Sql {
  const names = Object.keys(row).filter((name) => known.has(name));
  const columns = new Sql(names.map((name) => `"${name}"`).join(', '));
  return sql`INSERT INTO ${table} (${columns}) VALUES ${names.map((name) => row[name]!)}`;
}
