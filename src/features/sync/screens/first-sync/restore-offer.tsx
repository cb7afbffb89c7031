import { mdiBackupRestore } from '@mdi/js';
import { currentSessionProvider } from '#core/auth/session.ts';
import { canRestoreLocalBackupProvider } from '#core/backup/local-backup.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { restoreBackup, restoring, useRestore } from '#features/backup/index.ts';

/** Lets the owner restore a backup of a lost device on its replacement, including changes that it had not sent. */
export function RestoreOffer() {
  const t = useText();
  const container = useContainer();
  const restore = useRestore();
  const isOwner = useWatch(currentSessionProvider)?.user.isOwner;
  const isPossible = useWatch(canRestoreLocalBackupProvider).data;
  if (!isOwner || (!isPossible && !restore.busy)) return null;
  // Pauses the copy in the meantime, because this page closes when it is complete.
  const pickFile = () => container.read(syncEngineProvider).instead(restore.pickFile);
  return (
    <IntentButton
      label={t(restore.busy ? restoring : restoreBackup)}
      icon={mdiBackupRestore}
      intent="neutral"
      variant="transparent"
      loading={restore.busy}
      onPress={pickFile}
      testId="first-sync-restore"
    />
  );
}
