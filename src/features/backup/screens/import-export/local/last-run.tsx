/*
 * Tells how the latest automatic backup of this device went. The stored run gives the outcome and
 * the time, and the settings tell whether automatic backup is still on. A success shows its time,
 * a success in the app folder adds a warning, and a failure replaces the time with a warning of
 * its own.
 */
import { mdiAlertOutline } from '@mdi/js';
import { localBackupSettingsProvider } from '#core/backup/automatic/backup-settings.ts';
import { autoBackupLastRunProvider } from '#core/backup/automatic/last-run.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { Icon } from '#core/ui/icon.tsx';
import styles from './last-run.module.css';
import * as texts from './texts.ts';

/** The time of this device's last backup, and its error if it failed. */
export function LastRun() {
  const t = useText();
  const format = useFormats();
  const run = useWatch(autoBackupLastRunProvider);
  const { autoEnabled } = useWatch(localBackupSettingsProvider);
  // A backup that went to the fallback folder was still made, so its time is shown along with the
  // warning.
  const isDone = run?.outcome === 'done' || run?.outcome === 'doneInFallback';
  // A failure is kept apart from having no run, which shows the text that there is no backup yet.
  // Its warning also needs automatic backup to be on, since it promises another try. With the
  // switch off, a failed run therefore shows nothing.
  const hasFailed = run?.outcome === 'failed';
  return (
    <div>
      {/* After a failure, there may well be earlier backups. */}
      {!hasFailed && (
        <p data-testid="auto-backup-last">
          {isDone ? t(texts.lastRun, { time: format.dateTime(run.at) }) : t(texts.noRun)}
        </p>
      )}
      {run?.outcome === 'doneInFallback' && (
        <AutoBackupWarningRow message={t(texts.wentToAppFolder)} testId="auto-backup-warning-fallback" />
      )}
      {hasFailed && autoEnabled && (
        <AutoBackupWarningRow message={t(texts.lastRunFailed)} testId="auto-backup-warning-failed" />
      )}
    </div>
  );
}

function AutoBackupWarningRow({ message, testId }: { message: string; testId: string }) {
  return (
    <div className={styles.warning} data-testid={testId}>
      <Icon path={mdiAlertOutline} size={20} />
      <span>{message}</span>
    </div>
  );
}
