/*
 * Lays out the row with search and scan at one end and the language, notification, branch, sync
 * and account tools after them. It keeps no state: what is typed or pressed goes straight to the
 * actions that the caller hands in, while the pickers and the sync button get no props and look
 * after themselves.
 */
import { mdiQrcodeScan } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { LanguagePicker } from '#core/l10n/language-picker.tsx';
import { scan } from '#core/l10n/messages.ts';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { SearchField } from '#core/ui/fields/search-field.tsx';
import { searchOrScan } from '#core/ui/fields/search-or-scan.ts';
import { tourTarget } from '#core/ui/tour-target.ts';
import { NotificationBell } from '#features/notifications/index.ts';
import { SyncStatusButton } from '#features/sync/components/status/sync-status-button.tsx';
import { AccountMenu } from './account-menu.tsx';
import { BranchPicker } from './branch-picker.tsx';
import type { ShellActions } from './shell-actions.ts';
import styles from './top-row.module.css';

/**
 * The actions are passed on as bare functions, for example `actions.lookUp` as `onSubmit`, so they
 * must work without `this`.
 */
interface TopRowProps {
  actions: ShellActions;
  /** False on Windows, where search and scan are in the title bar. */
  hasSearch: boolean;
}

/** The row above every page on tablets and desktops. */
export function TopRow({ actions, hasSearch }: TopRowProps) {
  const t = useText();
  // Search field and scan button come and go together; the tools stay in either case. The tour's
  // `scan` target is on the search field's wrapper, so without search this row offers no such
  // target.
  return (
    <header className={styles.row} data-testid="shell.top_row">
      {hasSearch && (
        <>
          <div className={styles.search} {...tourTarget('scan')}>
            <SearchField
              label={t(searchOrScan())}
              onSubmit={actions.lookUp}
              showScannerReady={false}
              testId="shell.search"
            />
          </div>
          <IconButton label={t(scan)} icon={mdiQrcodeScan} onPress={actions.openScan} testId="shell.scan" />
        </>
      )}
      <div className={styles.tools}>
        <LanguagePicker />
        <NotificationBell onOpen={actions.openNotifications} />
        <BranchPicker />
        <SyncStatusButton />
        <AccountMenu onProfile={actions.openProfile} />
      </div>
    </header>
  );
}
