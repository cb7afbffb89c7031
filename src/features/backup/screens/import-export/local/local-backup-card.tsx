/*
 * Lets the user save an encrypted backup by hand, restore one from a file and set up the automatic
 * backups. A manual backup goes from the password dialog through encryption to the device's way of
 * delivering files. One restore state serves both the button here and the file list further down,
 * so a restore started from either shows the same progress and takes the buttons of this row away.
 */
import { mdiBackupRestore, mdiContentSaveOutline } from '@mdi/js';
import { backupFileName } from '#core/backup/backup-files.ts';
import { canRestoreLocalBackupProvider, localBackupProvider } from '#core/backup/local-backup.ts';
import { deliverFileProvider } from '#core/device/capabilities.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { clockProvider } from '#core/time/clock.ts';
import { fileStamp } from '#core/time/file-stamp.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Spinner } from '#core/ui/actions/spinner.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { showBackupPasswordDialog } from '../../../components/password/backup-password-dialog.tsx';
import { backupFailed, restoreBackup, restoring } from '../../../components/restore/texts.ts';
import { useRestore } from '../../../components/restore/use-restore.ts';
import { AutoBackupSection } from './auto-backup-section.tsx';
import * as texts from './texts.ts';

/** Backups that this device makes and restores without the server. */
export function LocalBackupCard() {
  const t = useText();
  // Counts as not allowed until the answer is known, so a restore is not offered too early. The
  // same value decides whether the list of files gets a restore function.
  const canRestore = useWatch(canRestoreLocalBackupProvider).data ?? false;
  const saving = useSaving();
  // While either action is busy, its progress takes the place of both buttons, so a second one
  // cannot be started from this row. Should both be busy, the text is that of saving.
  const restore = useRestore();
  return (
    <Section title={t(texts.title)} facts={<Note size="m">{t(texts.explained)}</Note>}>
      <Stack gap={5}>
        {saving.busy || restore.busy ? (
          <Row>
            <Spinner />
            <span role="status">{t(saving.busy ? texts.preparing : restoring)}</span>
          </Row>
        ) : (
          <Row>
            <IntentButton
              label={t(texts.backUpNow)}
              icon={mdiContentSaveOutline}
              onPress={saving.start}
              testId="local-backup-save"
            />
            {canRestore && (
              <IntentButton
                label={t(restoreBackup)}
                icon={mdiBackupRestore}
                variant="outline"
                onPress={restore.pickFile}
                testId="local-backup-restore"
              />
            )}
          </Row>
        )}
        <AutoBackupSection restore={canRestore ? restore.restore : undefined} />
      </Stack>
    </Section>
  );
}

/**
 * Splits saving in two: start asks for the password, and the action does the work that can fail or
 * take long.
 */
function useSaving() {
  const t = useText();
  const container = useContainer();
  const saving = useAction(
    async (password: string) => {
      const content = await container.read(localBackupProvider).createEncryptedBackup(password);
      // The clock is read after the backup is ready, so the name carries the time at which it was
      // finished, not the time of the press.
      const name = backupFileName(fileStamp(container.read(clockProvider)()));
      const file = new File([content], name, { type: 'application/octet-stream' });
      // The message appears only if the delivery reports success. Otherwise the action ends
      // without a message and without an error.
      if (await container.read(deliverFileProvider)(file)) showSnack(container, t(texts.saved));
    },
    undefined,
    { failed: backupFailed },
  );
  return {
    busy: saving.busy,
    // The password is asked for outside the action, so the card does not claim to prepare a backup
    // while the dialog is still open. Closing the dialog gives undefined and starts nothing.
    async start(): Promise<void> {
      const password = await showBackupPasswordDialog(container, { create: true });
      if (password !== undefined) await saving.run(password);
    },
  };
}
