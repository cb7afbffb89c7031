/*
 * Puts together the settings page for moving data in and out, and decides which cards the user
 * gets. Import and accounting export each depend on a permission of their own, while the three
 * backup cards depend on the user being the owner, so neither kind of condition implies the other.
 * Permissions and session are both watched, so the cards follow when either changes.
 */
import { currentPermissionsProvider, currentSessionProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { SettingsPage } from '#features/settings/index.ts';
import { ImportCard } from './import-card.tsx';
import { LocalBackupCard } from './local/local-backup-card.tsx';
import { BackupScheduleCard } from './schedule/backup-schedule-card.tsx';
import { AccountingExportCard } from './server/accounting-export-card.tsx';
import { ServerBackupCard } from './server/server-backup-card.tsx';
import * as texts from './texts.ts';

export function ImportExportScreen() {
  const t = useText();
  const may = useWatch(currentPermissionsProvider);
  // Without a session this is undefined, which hides the owner's cards just as false does.
  const isOwner = useWatch(currentSessionProvider)?.user.isOwner;
  return (
    <SettingsPage section="import-export">
      {may.has('data.import') ? (
        <ImportCard />
      ) : (
        <Note size="m" testId="settings-import-export-web">
          {t(texts.whoMay)}
        </Note>
      )}
      {may.has('data.export') && (
        <div data-testid="settings-accounting-export">
          <AccountingExportCard />
        </div>
      )}
      {isOwner && (
        <>
          <div data-testid="settings-server-backup">
            <ServerBackupCard />
          </div>
          <div data-testid="settings-backup-schedule">
            <BackupScheduleCard />
          </div>
          <div data-testid="settings-local-backup">
            <LocalBackupCard />
          </div>
        </>
      )}
    </SettingsPage>
  );
}
