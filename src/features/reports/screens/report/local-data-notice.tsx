/*
 * Shows a line above the report that says when this device last synced. It watches the sync
 * status, so the time moves on after a sync while the report is open.
 */
import { mdiCellphoneCheck } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { syncStatusProvider } from '#core/sync/sync-status.ts';
import { Icon } from '#core/ui/icon.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import styles from './local-data-notice.module.css';

const neverSynced = text(
  'Données de cet appareil — pas encore synchronisées',
  'Data on this device — not synced yet',
  'بيانات هذا الجهاز — لم تتم المزامنة بعد',
);
/**
 * The placeholder {time} must appear in all three languages, since the formatted time is put in
 * its place.
 */
const syncedAt = text(
  'Données de cet appareil — dernière synchronisation {time}',
  'Data on this device — last sync {time}',
  'بيانات هذا الجهاز — آخر مزامنة {time}',
);

/** Explains that the figures come from this device, and may lack recent work of colleagues. */
export function LocalDataNotice() {
  const t = useText();
  const format = useFormats();
  // Without a time of the last sync, the text for a device that has never synced is used, so no
  // empty date is formatted.
  const { lastSyncedAt } = useWatch(syncStatusProvider);
  return (
    <div className={styles.notice}>
      <Icon path={mdiCellphoneCheck} size={18} />
      <Note>{lastSyncedAt ? t(syncedAt, { time: format.dateTime(lastSyncedAt) }) : t(neverSynced)}</Note>
    </div>
  );
}
