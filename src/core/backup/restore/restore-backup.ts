import { syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { schemaVersion } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { uploadQueue } from '#core/db/tables/upload-queue.ts';
import { fileStoreProvider } from '#core/device/capabilities.ts';
import { attachmentVaultProvider, canNameFile } from '#core/files/attachment-vault.ts';
import { cached } from '#core/files/download-cache.ts';
import type { Ref } from '#core/providers/index.ts';
import { countUnsyncedWork, totalOf } from '#core/sync/local-shop-data.ts';
import { latestOperation } from '#core/sync/outbox.ts';
import { deleteSnapshotFiles } from '#core/sync/snapshot/snapshot-files.ts';
import { snapshotProgressProvider } from '#core/sync/snapshot/snapshot-progress.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { readStateNumber } from '#core/sync/sync-state.ts';
import { clockProvider, deviceClockProvider } from '#core/time/clock.ts';
import { BackupException } from '../backup-exception.ts';
import { type OpenedArchive, openBackup } from '../format/container.ts';
import type { BackupManifest } from '../format/manifest.ts';
import { bytesOf, type CheckedArchive, checkArchive } from './checked-archive.ts';
import { restoreRows } from './restore-rows.ts';

/**
 * Checks a backup completely, and puts it in place of what the first copy of the shop has brought so far. The sync then
 * continues as on a device that was offline: it sends unsent changes, fetches new ones, and reserves new numbers.
 */
export async function restoreBackup(
  ref: Pick<Ref, 'read' | 'set'>,
  file: Blob,
  password: string,
): Promise<BackupManifest> {
  const archive = await openBackup(file, password);
  let manifest: BackupManifest | undefined;
  // This stops the first copy, which might otherwise finish before the backup is read.
  await ref.read(syncEngineProvider).instead(async () => {
    manifest = await restoreArchive(ref, archive);
  });
  return manifest!;
}

async function restoreArchive(
  ref: Pick<Ref, 'read' | 'set'>,
  archive: OpenedArchive,
): Promise<BackupManifest> {
  const checked = await checkArchive(archive);
  const { files, manifest } = checked;
  const { tenantId } = manifest;
  if (manifest.schemaVersion > schemaVersion) throw new BackupException('newerSchema');
  const shop = ref.read(syncSessionProvider)?.tenantId;
  if (shop !== undefined && shop !== tenantId) throw new BackupException('otherTenant');
  const database = ref.read(appDatabaseProvider);
  if (!(await canRestore(database))) throw new BackupException('notEmpty');
  // Before the rows that refer to them: if there is too little room, nothing has changed yet.
  await restoreFiles(ref, files, tenantId);
  await database.transaction(async (tx) => {
    // Somebody may have started to work in the meantime.
    if (!(await canRestore(tx))) throw new BackupException('notEmpty');
    await restoreRows(tx, checked, ref.read(clockProvider)());
  });
  // The first copy of the shop was given up.
  ref.set(snapshotProgressProvider, undefined);
  await deleteSnapshotFiles(ref.read(fileStoreProvider)).catch(() => {});
  return manifest;
}

/**
 * Whether a restore would destroy nothing here: nobody has worked on this device yet, so it only holds sample data and what
 * the server can send again. Changes out of an earlier backup have reached the server as well, so after the loss of two
 * devices, their backups can be restored one after the other.
 */
export async function canRestore(read: Reader): Promise<boolean> {
  const restored = await readStateNumber(read, 'restored_seq');
  if ((await latestOperation(read)) > (restored ?? 0)) return false;
  if ((await countRows(read, sql`${uploadQueue}`)) > 0) return false;
  return restored === undefined || totalOf(await countUnsyncedWork(read)) === 0;
}

/** Seals each file for this device. */
async function restoreFiles(
  ref: Pick<Ref, 'read'>,
  files: CheckedArchive['files'],
  tenantId: string,
): Promise<void> {
  const database = ref.read(appDatabaseProvider);
  const vault = ref.read(attachmentVaultProvider);
  const now = ref.read(deviceClockProvider)();
  for (const [name, file] of files) {
    const [, id, thumb] = /^attachments\/(.+?)(_thumb)?$/.exec(name) ?? [];
    if (id === undefined || !canNameFile(id)) continue;
    const variant = thumb ? 'thumb' : 'full';
    const size = await vault.write(tenantId, id, variant, await bytesOf(file));
    await database.run(cached(id, variant, size, now));
  }
}
