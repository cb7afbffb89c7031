import { appVersionProvider } from '#core/api/api-client-provider.ts';
import { syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { attachmentVaultProvider } from '#core/files/attachment-vault.ts';
import { live, type Ref, service } from '#core/providers/index.ts';
import { clockProvider } from '#core/time/clock.ts';
import { sealedByPassword } from './format/container.ts';
import type { BackupManifest } from './format/manifest.ts';
import { packerProvider } from './format/packer.ts';
import type { Sealing } from './format/sealer.ts';
import { canRestore, restoreBackup } from './restore/restore-backup.ts';
import { writeBackup } from './write-backup.ts';

interface LocalBackup {
  /** All data of the signed-in shop on this device, in a file that only this password opens. */
  createEncryptedBackup(password: string): Promise<Blob>;
  /**
   * Restores a backup of this shop on a new device. If that is refused, a `BackupException` says why, and nothing has changed.
   */
  restore(file: Blob, password: string): Promise<BackupManifest>;
}

/**
 * Backups made without the server.
 *
 *     const file = await container.read(localBackupProvider).createEncryptedBackup(password);
 *     await container.read(deliverFileProvider)(new File([file], backupFileName(fileStamp(now()))));
 */
export const localBackupProvider = service(
  'localBackup',
  (ref): LocalBackup => ({
    async createEncryptedBackup(password) {
      const shop = ref.read(syncSessionProvider)?.tenantId;
      if (!shop) throw new Error('No activated shop');
      return backupOf(ref, shop, await sealedByPassword(password));
    },
    restore: (file, password) => restoreBackup(ref, file, password),
  }),
);

/** Whether a restore would destroy nothing on this device. */
export const canRestoreLocalBackupProvider = live('canRestoreLocalBackup', (ref) =>
  ref.watch(appDatabaseProvider).watch(canRestore),
);

/** A shop's data on this device, sealed for whoever has the key. */
export async function backupOf(ref: Pick<Ref, 'read'>, tenantId: string, sealing: Sealing): Promise<Blob> {
  const packer = await ref.read(packerProvider)();
  try {
    const source = {
      database: ref.read(appDatabaseProvider),
      vault: ref.read(attachmentVaultProvider),
      tenantId,
      appVersion: ref.read(appVersionProvider),
      now: ref.read(clockProvider)(),
    };
    return await writeBackup(source, packer, sealing);
  } finally {
    packer.leave();
  }
}
