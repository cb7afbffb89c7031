import { createSHA256 } from 'hash-wasm';
import { syncSessionProvider } from '#core/auth/session.ts';
import { isJsonObject } from '#core/data/json.ts';
import { linesOf } from '#core/data/lines-of.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { boolean } from '#core/db/column.ts';
import type { Reader, Transaction } from '#core/db/database.ts';
import { schemaVersion, tables } from '#core/db/schema.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { sqlName, type Table } from '#core/db/table.ts';
import { downloadCache } from '#core/db/tables/download-cache.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { reservedReferences } from '#core/db/tables/reserved-references.ts';
import { uploadQueue } from '#core/db/tables/upload-queue.ts';
import { upgradeOfRows } from '#core/db/upgrade.ts';
import { fileStoreProvider } from '#core/device/capabilities.ts';
import { attachmentVaultProvider } from '#core/files/attachment-vault.ts';
import { cached } from '#core/files/download-cache.ts';
import type { Ref } from '#core/providers/index.ts';
import { addReshapeTables } from '#core/sync/pull/reshape-tables.ts';
import { deleteSnapshotFiles } from '#core/sync/snapshot/snapshot-files.ts';
import { snapshotProgressProvider } from '#core/sync/snapshot/snapshot-progress.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { readState, type SyncStateKey, writeStates } from '#core/sync/sync-state.ts';
import { deviceClockProvider } from '#core/time/clock.ts';
import { readZip, type ZippedFile } from '#core/zip/read-zip.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { BackupException } from './backup-exception.ts';
import { backupTables, rowFile } from './backup-tables.ts';
import { type OpenedArchive, openBackup } from './format/container.ts';
import { type BackupManifest, readManifest } from './format/manifest.ts';

const ROWS_AT_ONCE = 500;

type Files = ReadonlyMap<string, ZippedFile>;

/**
 * Checks a backup from its first byte to its last, and brings it back in place of what the first copy of the shop has brought
 * so far. The sync then goes on from there as on a device that was offline since: it sends what had not been sent, takes
 * over what changed, and has numbers reserved anew.
 */
export async function restoreBackup(
  ref: Pick<Ref, 'read' | 'set'>,
  file: Blob,
  password: string,
): Promise<BackupManifest> {
  const archive = await openBackup(file, password);
  let manifest: BackupManifest | undefined;
  // From here on nothing more comes in: the first copy could end before the backup is read.
  await ref.read(syncEngineProvider).instead(async () => {
    manifest = await restoreArchive(ref, archive);
  });
  return manifest!;
}

async function restoreArchive(
  ref: Pick<Ref, 'read' | 'set'>,
  archive: OpenedArchive,
): Promise<BackupManifest> {
  const { files, manifest } = await whole(() => checkedFiles(archive));
  const { tenantId } = manifest;
  if (manifest.schemaVersion > schemaVersion) throw new BackupException('newerSchema');
  const shop = ref.read(syncSessionProvider)?.tenantId;
  if (shop !== undefined && shop !== tenantId) throw new BackupException('otherTenant');
  const database = ref.read(appDatabaseProvider);
  if (!(await canRestore(database))) throw new BackupException('notEmpty');
  // Before the rows that tell of them: where there is no room for them, nothing has changed.
  await restoreFiles(ref, files, tenantId);
  await database.transaction(async (tx) => {
    // Somebody may have begun to work meanwhile.
    if (!(await canRestore(tx))) throw new BackupException('notEmpty');
    await restoreRows(tx, files, manifest);
  });
  // The first copy is given up.
  ref.set(snapshotProgressProvider, undefined);
  await deleteSnapshotFiles(ref.read(fileStoreProvider)).catch(() => {});
  return manifest;
}

/**
 * Whether nothing here would be lost. Nobody has worked on this device yet: all that it holds has come from the server, which
 * sends it again, or is what a new shop tries out.
 */
export async function canRestore(read: Reader): Promise<boolean> {
  const answer = await read.first(
    sql`SELECT EXISTS (SELECT 1 FROM ${outboxOps}) OR EXISTS (SELECT 1 FROM ${uploadQueue})
          OR EXISTS (SELECT 1 FROM sqlite_sequence WHERE name = ${outboxOps.name}) AS has_worked`,
    { hasWorked: boolean() },
  );
  return !answer!.hasWorked;
}

async function checkedFiles(archive: OpenedArchive) {
  const files = await readZip(archive);
  const manifest = readManifest(new TextDecoder().decode(await bytesOf(fileOf(files, 'manifest.json'))));
  if (!isFileName(manifest.tenantId)) throw new RangeError('no id of a shop');
  for (const [name, hash] of Object.entries(manifest.sha256)) {
    const sum = (await createSHA256()).init();
    for await (const piece of fileOf(files, name).content()) sum.update(piece);
    if (sum.digest('hex') !== hash) throw new RangeError(`${name}: changed`);
  }
  return { files, manifest };
}

/** Whatever is wrong with what the archive holds, it was not written by this app or has changed since. */
async function whole<T>(read: () => Promise<T>): Promise<T> {
  try {
    return await read();
  } catch (error) {
    throw new BackupException('corrupt', String(error));
  }
}

function fileOf(files: Files, name: string): ZippedFile {
  const file = files.get(name);
  if (!file) throw new RangeError(`${name}: missing`);
  return file;
}

/** What this device knows of itself and its clock. */
const ownStates: readonly SyncStateKey[] = ['tenant_id', 'clock_offset_ms', 'photo_cache_mb'];
/** A copy that the other device had begun. */
const foreignStates: readonly SyncStateKey[] = ['snapshot_status', 'snapshot_id', 'snapshot_begun'];

async function restoreRows(tx: Transaction, files: Files, manifest: BackupManifest): Promise<void> {
  const own = await Promise.all(ownStates.map(async (key) => [key, await readState(tx, key)] as const));
  await tx.batch(tables.filter((table) => table !== downloadCache).map((table) => sql`DELETE FROM ${table}`));
  for (const table of backupTables) {
    // The numbers that were set aside for the other device: it may have given out more of them since.
    const file = table === reservedReferences ? undefined : files.get(rowFile(table));
    if (file) await restoreTable(tx, table, file);
  }
  // Only this device has those files: they make no room for others.
  await tx.run(
    sql`DELETE FROM ${downloadCache}
        WHERE variant = 'full' AND attachment_id IN (SELECT attachment_id FROM ${uploadQueue})`,
  );
  const { steps, changed } = upgradeOfRows(manifest.schemaVersion);
  for (const step of steps) await tx.run(new Sql(step));
  // Unlock codes are in no backup.
  await addReshapeTables(tx, [...changed, itemSecrets.name]);
  await writeStates(tx, {
    ...Object.fromEntries(own.filter(([, value]) => value !== undefined)),
    ...Object.fromEntries(foreignStates.map((key) => [key, undefined])),
  });
}

/** The rows of a table. Those that cannot be, no app has written. */
async function restoreTable(tx: Transaction, table: Table, file: ZippedFile): Promise<void> {
  try {
    await insertRows(tx, table, file);
  } catch (error) {
    const isImpossible = error instanceof SyntaxError || /constraint|mismatch/i.test(String(error));
    throw isImpossible ? new BackupException('corrupt', String(error)) : error;
  }
}

async function insertRows(tx: Transaction, table: Table, file: ZippedFile): Promise<void> {
  const known = new Set(Object.entries(table.columns).map(([field, column]) => sqlName(field, column)));
  let rows: Sql[] = [];
  for await (const line of linesOf(file.content())) {
    rows.push(insertStored(table, known, rowIn(line)));
    if (rows.length < ROWS_AT_ONCE) continue;
    await tx.batch(rows);
    rows = [];
  }
  await tx.batch(rows);
}

function rowIn(line: string): Record<string, SqlValue> {
  const row: unknown = JSON.parse(line);
  if (isJsonObject(row) && Object.values(row).every((value) => value === null || typeof value !== 'object')) {
    return row as Record<string, SqlValue>;
  }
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

/** Each file is sealed for this device. */
async function restoreFiles(ref: Pick<Ref, 'read'>, files: Files, tenantId: string): Promise<void> {
  const database = ref.read(appDatabaseProvider);
  const vault = ref.read(attachmentVaultProvider);
  const now = ref.read(deviceClockProvider)();
  for (const [name, file] of files) {
    const [, id, thumb] = /^attachments\/(.+?)(_thumb)?$/.exec(name) ?? [];
    if (id === undefined || !isFileName(id)) continue;
    const variant = thumb ? 'thumb' : 'full';
    const size = await vault.write(tenantId, id, variant, await bytesOf(file));
    await database.run(cached(id, variant, size, now));
  }
}

async function bytesOf(file: ZippedFile): Promise<Uint8Array<ArrayBuffer>> {
  const pieces: Uint8Array<ArrayBuffer>[] = [];
  for await (const piece of file.content()) pieces.push(piece);
  return new Uint8Array(await new Blob(pieces).arrayBuffer());
}

/** Ids become names of files. */
const isFileName = (id: string) => /^[\w-]+$/.test(id);
