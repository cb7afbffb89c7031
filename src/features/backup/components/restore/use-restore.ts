import { localBackupProvider } from '#core/backup/local-backup.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { pickFiles } from '#platform/pick-files.ts';
import { showBackupPasswordDialog } from '../password/backup-password-dialog.tsx';
import * as texts from './texts.ts';

/**
 * Restores a backup on this device, after asking for its password. Errors are shown in the snack bar.
 *
 *     const restore = useRestore();
 *     <IntentButton label={t(restoreBackup)} loading={restore.busy} onPress={restore.pickFile} />
 */
export function useRestore() {
  const container = useContainer();
  const restoring = useAction(
    async (file: Blob, password: string) => {
      await container.read(localBackupProvider).restore(file, password);
      showSnack(container, container.read(screenTextProvider)(texts.restored));
    },
    undefined,
    { failed: texts.backupFailed },
  );

  async function restore(file: Blob): Promise<void> {
    const password = await showBackupPasswordDialog(container, { create: false });
    if (password !== undefined) await restoring.run(file, password);
  }

  return {
    busy: restoring.busy,
    restore,
    async pickFile(): Promise<void> {
      // Accepts all files, because few systems know the type of our backups.
      const [file] = await pickFiles({ accept: '' });
      if (file) await restore(file);
    },
  };
}
