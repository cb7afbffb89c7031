/*
 * Shows the sync state as one icon with a count, redrawn whenever the watched status changes.
 */
import { mdiCloudCheckOutline, mdiCloudOffOutline, mdiCloudUploadOutline, mdiSyncAlert } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/index.ts';
import { syncStatusProvider } from '#core/sync/sync-status.ts';
import { Tooltip } from '#core/ui/feedback/tooltip.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { CountBadge } from './count-badge.tsx';
import styles from './sync-indicator.module.css';
import { syncStatus } from './texts.ts';

/**
 * Keyed by the sync state, which also picks the CSS class, so a new state needs an entry here and
 * a class of that name.
 */
const icons = {
  synced: mdiCloudCheckOutline,
  pending: mdiCloudUploadOutline,
  offline: mdiCloudOffOutline,
  error: mdiSyncAlert,
};

/** Whether this device and the shop agree, and how many changes are on their way. */
export function SyncIndicator() {
  const t = useText();
  // The badge counts issues in the `error` state and pending changes otherwise: with 4 pending and
  // 2 issues, `error` shows 2 and `pending` shows 4.
  const { state, pendingCount, issueCount } = useWatch(syncStatusProvider);
  return (
    <Tooltip text={t(syncStatus)}>
      <span role="img" aria-label={t(syncStatus)} className={`${styles.indicator} ${styles[state]}`}>
        <Icon path={icons[state]} size={20} />
        <CountBadge count={state === 'error' ? issueCount : pendingCount} />
      </span>
    </Tooltip>
  );
}
