import { localWipeProvider } from '#core/auth/local-wipe.ts';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { type Ref, state } from '#core/providers/index.ts';
import type { PreferencesStore } from '#platform/preferences-store.ts';

/** The settings of this device's daily backup. */
export interface LocalBackupSettings {
  readonly autoEnabled: boolean;
  /** How many automatic backups are kept. */
  readonly keepCount: number;
  /** The folder that the user chose; undefined for the app's own. */
  readonly folder: string | undefined;
}

const keys = {
  autoEnabled: 'local_backup.auto_enabled',
  keepCount: 'local_backup.keep_count',
  folder: 'local_backup.folder',
} as const;

/** The daily backup's settings: `useWatch(localBackupSettingsProvider).autoEnabled`. */
export const localBackupSettingsProvider = state('localBackupSettings', (ref) => {
  // Erasing the device deletes the settings, so they are read again.
  ref.watch(localWipeProvider);
  return readSettings(ref.read(preferencesStoreProvider));
});

/** Changes some of the settings. `{ folder: undefined }` returns to the app's own folder. */
export async function saveLocalBackupSettings(
  ref: Pick<Ref, 'read' | 'set'>,
  changes: Partial<LocalBackupSettings>,
): Promise<void> {
  const store = ref.read(preferencesStoreProvider);
  const settings = { ...ref.read(localBackupSettingsProvider), ...changes };
  await store.write(keys.autoEnabled, String(settings.autoEnabled));
  await store.write(keys.keepCount, String(settings.keepCount));
  if (settings.folder === undefined) await store.delete(keys.folder);
  else await store.write(keys.folder, settings.folder);
  ref.set(localBackupSettingsProvider, readSettings(store));
}

function readSettings(store: PreferencesStore): LocalBackupSettings {
  const keepCount = Number.parseInt(store.read(keys.keepCount) ?? '30', 10);
  return {
    autoEnabled: store.read(keys.autoEnabled) === 'true',
    keepCount: Number.isNaN(keepCount) ? 30 : Math.min(Math.max(keepCount, 1), 365),
    folder: store.read(keys.folder),
  };
}
