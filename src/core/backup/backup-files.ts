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

/** `tolvan-ix-20260331-0905.tvxbackup`, for a stamp such as `fileStamp` gives. */
export const backupFileName = (stamp: string) => `tolvan-ix-${stamp}.${EXTENSION}`;

/** The same for one that the app made by itself: `tolvan-ix-auto-20260331-0905.tvxbackup`. */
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
  // A drive that is not plugged in has nothing to show.
  const lists = await Promise.all(
    [undefined, ...(folder === undefined ? [] : [folder])].map((one) => folders.list(one).catch(() => [])),
  );
  const files = new Map(lists.flat().map((file) => [file.path, { ...file, isAuto: isAutomatic(file) }]));
  return [...files.values()].sort((a, b) => b.modified - a.modified);
});
