import { backupFoldersProvider } from '#core/device/capabilities.ts';
import { live } from '#core/providers/index.ts';
import type { StoredBackup } from '#platform/backup-folders.ts';
import { localBackupSettingsProvider } from './automatic/backup-settings.ts';
import { autoBackupLastRunProvider } from './automatic/last-run.ts';

const EXTENSION = 'tvxbackup';
const AUTOMATIC = 'tolvan-ix-auto-';

export interface LocalBackupFile extends StoredBackup {
  readonly isAuto: boolean;
}

/** A backup's file name, such as `tolvan-ix-20260331-0905.tvxbackup`. `fileStamp` gives the stamp. */
export const backupFileName = (stamp: string) => `tolvan-ix-${stamp}.${EXTENSION}`;

/** The name of a backup that the app made by itself: `tolvan-ix-auto-20260331-0905.tvxbackup`. */
export const autoBackupFileName = (stamp: string) => `${AUTOMATIC}${stamp}.${EXTENSION}`;

export const isAutomatic = ({ name }: Pick<StoredBackup, 'name'>) => name.startsWith(AUTOMATIC);

/**
 * The backups in the app's folder and the chosen one, newest first. `container.read(backupFoldersProvider).read(path)`
 * opens one.
 */
export const localBackupFilesProvider = live('localBackupFiles', async (ref): Promise<LocalBackupFile[]> => {
  ref.watch(autoBackupLastRunProvider);
  const folders = ref.watch(backupFoldersProvider);
  const { folder } = ref.watch(localBackupSettingsProvider);
  // A missing drive counts as empty.
  const lists = await Promise.all(
    [undefined, ...(folder === undefined ? [] : [folder])].map((one) => folders.list(one).catch(() => [])),
  );
  const files = new Map(lists.flat().map((file) => [file.path, { ...file, isAuto: isAutomatic(file) }]));
  return [...files.values()].sort((a, b) => b.modified - a.modified);
});
