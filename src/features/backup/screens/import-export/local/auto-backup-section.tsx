/*
 * Lets the user set up the automatic backup of this device: whether it runs, with which password,
 * into which folder and how many files are kept. The parts pass nothing to each other. They watch
 * the same saved settings and write back just the field they change, so the provider is their
 * shared state. The password is stored apart from those settings, and a backup check is started
 * once both the switch and the password are dealt with.
 */
import { mdiKeyOutline } from '@mdi/js';
import { checkAutoBackupNow } from '#core/backup/automatic/auto-backup.ts';
import { backupPasswordSetProvider, saveBackupPassword } from '#core/backup/automatic/backup-password.ts';
import {
  type LocalBackupSettings,
  localBackupSettingsProvider,
  saveLocalBackupSettings,
} from '#core/backup/automatic/backup-settings.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { Switch } from '#core/ui/fields/switch.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { showBackupPasswordDialog } from '../../../components/password/backup-password-dialog.tsx';
import { BackupFileList } from './backup-file-list.tsx';
import { pickFolder } from './folder-dialog.tsx';
import { LastRun } from './last-run.tsx';
import * as texts from './texts.ts';

interface AutoBackupSectionProps {
  /** Undefined if this device has data that a restore would replace. */
  restore: ((file: Blob) => Promise<void>) | undefined;
}

/** The daily backup of this device, and its latest files. */
export function AutoBackupSection({ restore }: AutoBackupSectionProps) {
  const t = useText();
  return (
    <Section
      title={t(texts.automatic)}
      facts={<Note size="m">{t(texts.automaticExplained)}</Note>}
      testId="auto-backup"
    >
      <Stack gap={5}>
        <Daily />
        <Folder />
        <KeptCount />
        <LastRun />
        <BackupFileList restore={restore} />
      </Stack>
    </Section>
  );
}

/**
 * The switch and the password button work together: turning the switch on without a password opens
 * the same dialog as the button, through the same action.
 */
function Daily() {
  const t = useText();
  const container = useContainer();
  const { autoEnabled } = useWatch(localBackupSettingsProvider);
  // As long as the answer is not there, the password counts as missing. This value therefore only
  // serves the display, meaning the note and the button's label.
  const hasPassword = useWatch(backupPasswordSetProvider).data ?? false;
  const setting = useAction(() => choosePassword(container));
  const turning = useAction(async (on: boolean) => {
    // Saved before the password is asked for, so closing the dialog leaves the switch on. The note
    // under the switch then says what is still needed.
    await saveLocalBackupSettings(container, { autoEnabled: on });
    if (!on) return;
    // Waits for the real answer instead of using hasPassword, which is also false while the answer
    // is unknown and could ask for a password that is already set. The check is not awaited, so
    // the switch does not stay busy until it ends.
    if (await container.load(backupPasswordSetProvider)) void checkAutoBackupNow(container);
    else await setting.run();
  });
  return (
    <Stack>
      <Switch
        label={t(texts.everyDay)}
        checked={autoEnabled}
        onChange={turning.run}
        testId="auto-backup-switch"
      />
      {autoEnabled && !hasPassword && (
        <Note tone="danger" size="m" testId="auto-backup-needs-password">
          {t(texts.needsPassword)}
        </Note>
      )}
      <Row>
        <IntentButton
          label={t(hasPassword ? texts.changePassword : texts.setPassword)}
          icon={mdiKeyOutline}
          variant="outline"
          onPress={setting.run}
          testId="auto-backup-password"
        />
      </Row>
      <Note>{t(texts.passwordExplained)}</Note>
    </Stack>
  );
}

/**
 * Serves both the first password and a later change, from the button or from the switch.
 */
async function choosePassword(container: Container): Promise<void> {
  const password = await showBackupPasswordDialog(container, { create: true });
  // The dialog was closed without a password: nothing is stored, no check starts and no message
  // appears.
  if (password === undefined) return;
  await saveBackupPassword(container, password);
  // Comes after the save, so that the check can find the new password. It is not awaited, so the
  // message below appears without waiting for a backup.
  void checkAutoBackupNow(container);
  showSnack(container, container.read(screenTextProvider)(texts.passwordSaved));
}

/**
 * In the settings, an undefined folder stands for the app's own folder. That is why the reset
 * button saves undefined, and why it only appears once another folder is set.
 */
function Folder() {
  const t = useText();
  const container = useContainer();
  const { folder } = useWatch(localBackupSettingsProvider);
  const save = useSettings();
  const choosing = useAction(async () => {
    const chosen = await pickFolder(container, folder);
    // The picker also resolves to undefined when it is closed without a choice. Saving that would
    // move the backups to the app folder, so only a real path is stored.
    if (chosen !== undefined) await saveLocalBackupSettings(container, { folder: chosen });
  });
  return (
    <Stack gap={2}>
      <div>
        <strong>{t(texts.folder)}</strong>
        <Note size="m" testId="auto-backup-folder">
          {folder === undefined ? t(texts.appFolder) : isolate(folder)}
        </Note>
      </div>
      <Row>
        <IntentButton
          label={t(texts.chooseFolder)}
          variant="outline"
          onPress={choosing.run}
          testId="auto-backup-choose-folder"
        />
        {folder !== undefined && (
          <IntentButton
            label={t(texts.defaultFolder)}
            variant="transparent"
            onPress={() => save({ folder: undefined })}
            testId="auto-backup-reset-folder"
          />
        )}
      </Row>
    </Stack>
  );
}

const USUAL_COUNTS = [7, 14, 30, 60, 90, 180, 365];

function KeptCount() {
  const t = useText();
  const { keepCount } = useWatch(localBackupSettingsProvider);
  const save = useSettings();
  // The saved count may not be one of the usual ones, and the field must still have an option for
  // it. A count of 10 gives 7, 10, 14, 30 and so on, while 30 adds nothing because the set drops
  // the duplicate. The comparison is needed since a plain sort compares numbers as text and would
  // put 14 before 7.
  const counts = [...new Set([...USUAL_COUNTS, keepCount])].sort((a, b) => a - b);
  return (
    <SelectField
      label={t(texts.keptCount)}
      value={keepCount}
      onChange={(count) => save({ keepCount: count })}
      options={counts.map((count) => ({ value: count, label: String(count) }))}
      testId="auto-backup-keep"
    />
  );
}

/**
 * Gives the parts of the section one way to save a few fields, run as an action. Callers name just
 * the fields they change, and a field named with undefined, like the folder, is a change too.
 */
function useSettings() {
  const container = useContainer();
  return useAction((changes: Partial<LocalBackupSettings>) => saveLocalBackupSettings(container, changes))
    .run;
}
