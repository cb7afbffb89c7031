/*
 * Renders the sync button with an icon, a style and a badge that follow the sync status. Pressing
 * it loads the dialog with the details and opens it.
 */
import { mdiCloudCheckOutline, mdiCloudOffOutline, mdiCloudUploadOutline, mdiSyncAlert } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncStatusProvider } from '#core/sync/sync-status.ts';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { Badged } from '#core/ui/feedback/badged.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { tourTarget } from '#core/ui/tour-target.ts';
import styles from './sync-status-button.module.css';
import { syncStatus } from './texts.ts';

/**
 * The keys must match the possible sync states, since the state is used directly to look up the
 * icon. The style sheet is looked up in the same way.
 */
const icons = {
  synced: mdiCloudCheckOutline,
  pending: mdiCloudUploadOutline,
  offline: mdiCloudOffOutline,
  error: mdiSyncAlert,
};

/** Shows whether this device is in sync, and how many changes are waiting. Opens the details. */
export function SyncStatusButton() {
  const t = useText();
  const container = useContainer();
  const { state, pendingCount, issueCount } = useWatch(syncStatusProvider);
  // In the error state the badge counts the problems and not the waiting changes. With 5 changes
  // waiting and 2 issues it shows 2 on error, and 5 in any other state.
  const count = state === 'error' ? issueCount : pendingCount;

  async function showStatus() {
    // Importing on press keeps the dialog and its panel out of the code loaded with the button.
    // Later presses reuse the loaded module.
    const { SyncStatusDialog } = await import('./sync-status-dialog.tsx');
    await showModal(container, <SyncStatusDialog />, { size: 's' });
  }

  return (
    <span className={styles[state]} {...tourTarget('sync')}>
      <Badged count={count}>
        <IconButton label={t(syncStatus)} icon={icons[state]} onPress={showStatus} testId="shell.sync" />
      </Badged>
    </span>
  );
}
