import { syncSessionProvider } from '#core/auth/session.ts';
import { backupFoldersProvider } from '#core/device/capabilities.ts';
import { appLoggerProvider } from '#core/log/app-logger.ts';
import { type Ref, service } from '#core/providers/index.ts';
import { clockProvider } from '#core/time/clock.ts';
import { dayOf } from '#core/time/day.ts';
import { HOUR } from '#core/time/durations.ts';
import { fileStamp } from '#core/time/file-stamp.ts';
import { BackupExistsError, BackupFolderError, type BackupFolders } from '#platform/backup-folders.ts';
import { autoBackupFileName, isAutomatic } from '../backup-files.ts';
import { localBackupProvider } from '../local-backup.ts';
import { readBackupPassword } from './backup-password.ts';
import { localBackupSettingsProvider } from './backup-settings.ts';
import { type AutoBackupLastRun, autoBackupLastRunProvider, noteRun } from './last-run.ts';

/** Leaves the device to the first screens after the start. */
const AFTER_START_MS = 45_000;
/** A new try soon after a failure would probably fail too, and every sign-in starts the scheduler anew. */
const AFTER_FAILURE_MS = 0.9 * HOUR;

/** Stays the same when another member of the shop signs in. */
const shopProvider = service('shopToBackUp', (ref) => ref.watch(syncSessionProvider)?.tenantId);

/** Backs the shop up once a day, for as long as somebody is signed in. */
export const autoBackupSchedulerProvider = service('autoBackupScheduler', (ref) => {
  if (!ref.watch(shopProvider)) return;
  const check = () => {
    const last = ref.read(autoBackupLastRunProvider);
    const now = ref.read(clockProvider)();
    // The difference can be negative after the clock was set back, which must not delay the backup for long.
    const hasJustFailed = last?.outcome === 'failed' && Math.abs(now - last.at) < AFTER_FAILURE_MS;
    if (!hasJustFailed) void checkAutoBackupNow(ref);
  };
  const first = setTimeout(check, AFTER_START_MS);
  const hourly = setInterval(check, HOUR);
  ref.onDispose(() => {
    clearTimeout(first);
    clearInterval(hourly);
  });
});

/** Makes today's backup if backups are turned on and there is none yet. After a failure it tries again. */
export async function checkAutoBackupNow(ref: Pick<Ref, 'read' | 'set'>): Promise<void> {
  const last = ref.read(autoBackupLastRunProvider);
  const isDone = last?.outcome === 'done' || last?.outcome === 'doneInFallback';
  if (!ref.read(localBackupSettingsProvider).autoEnabled) return;
  if (isDone && dayOf(last.at) === dayOf(ref.read(clockProvider)())) return;
  await ref.read(autoBackupRunnerProvider)();
}

/** Makes a backup now, following the settings. A call during a run joins it. */
const autoBackupRunnerProvider = service('autoBackupRunner', (ref) => {
  let running: Promise<void> | undefined;
  return () => {
    running ??= runAutoBackup(ref).finally(() => {
      running = undefined;
    });
    return running;
  };
});

async function runAutoBackup(ref: Pick<Ref, 'read' | 'set'>): Promise<void> {
  const tenantId = ref.read(syncSessionProvider)?.tenantId;
  if (!tenantId) return;
  const run = await backUp(ref, tenantId).catch((error): Omit<AutoBackupLastRun, 'at'> => {
    ref.read(appLoggerProvider).warning('backup.automatic.failed', { error });
    return { outcome: 'failed' };
  });
  await noteRun(ref, { at: ref.read(clockProvider)(), ...run });
}

async function backUp(ref: Pick<Ref, 'read'>, tenantId: string): Promise<Omit<AutoBackupLastRun, 'at'>> {
  const password = await readBackupPassword(ref, tenantId);
  if (!password) return { outcome: 'needsPassword' };
  const folders = ref.read(backupFoldersProvider);
  const { folder, keepCount } = ref.read(localBackupSettingsProvider);
  const content = await ref.read(localBackupProvider).createEncryptedBackup(password);
  const stamp = fileStamp(ref.read(clockProvider)());
  const write = async (into: string | undefined) => {
    const path = await writeBeside(folders, into, stamp, content);
    // The new backup counts even if old ones cannot be deleted.
    await prune(folders, into, keepCount, path).catch(() => {});
    return path;
  };
  if (folder === undefined) return { outcome: 'done', path: await write(undefined) };
  try {
    return { outcome: 'done', path: await write(folder) };
  } catch (error) {
    if (!(error instanceof BackupFolderError)) throw error;
    return { outcome: 'doneInFallback', path: await write(undefined) };
  }
}

/** Adds a number to the name if another device has written to a shared folder in the same minute. */
async function writeBeside(
  folders: BackupFolders,
  folder: string | undefined,
  stamp: string,
  content: Blob,
): Promise<string> {
  for (let copy = 1; ; copy++) {
    try {
      const name = autoBackupFileName(copy === 1 ? stamp : `${stamp}-${copy}`);
      return await folders.write(folder, name, content);
    } catch (error) {
      if (!(error instanceof BackupExistsError) || copy === 100) throw error;
    }
  }
}

/** Deletes the oldest automatic backups, judging by their names. The new one is kept even if the clock was set back. */
async function prune(
  folders: BackupFolders,
  folder: string | undefined,
  keepCount: number,
  written: string,
): Promise<void> {
  const others = (await folders.list(folder)).filter((file) => isAutomatic(file) && file.path !== written);
  const byAge = others.sort((a, b) => (a.name < b.name ? 1 : -1));
  for (const { path } of byAge.slice(keepCount - 1)) await folders.delete(path);
}
