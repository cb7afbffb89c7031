/*
 * Shows how this device syncs, and lets its local data be reset. The sync panel and the reset come
 * from the sync feature, while the interval and the photo rule are watched settings that are only
 * displayed here.
 */
import { photoDownloadSetting } from '#core/files/transfers.ts';
import { useText } from '#core/l10n/language.ts';
import { minutes } from '#core/l10n/words.ts';
import { useWatch } from '#core/providers/react.tsx';
import { syncIntervalSetting } from '#core/sync/triggers/sync-triggers.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { ResetLocalData, SyncStatusPanel } from '#features/sync/index.ts';
import { SettingsGroup, SettingsValue } from '../../components/settings-group.tsx';
import { ReadOnlyNote, SettingsPage } from '../../components/settings-page.tsx';
import * as texts from './texts.ts';

/** The sync of this device with the shop. */
export function DeviceSettingsScreen() {
  const t = useText();
  // A setting without a value is looked up as an empty text. Where the look-up finds nothing, the
  // row below shows the wifiOnly text.
  const photos = texts.photoDownloads.get(useWatch(photoDownloadSetting) ?? '');
  // The read-only note is placed by hand instead of through the page's readOnly, which would put
  // it above the sync panel too.
  return (
    <SettingsPage section="devices">
      <Section>
        <SyncStatusPanel />
      </Section>
      <ReadOnlyNote />
      <SettingsGroup title={t(texts.synchronisation)} description={t(texts.appliedNextTime)}>
        <SettingsValue
          label={t(texts.syncsEvery)}
          value={t(minutes, { n: useWatch(syncIntervalSetting) })}
          hint={t(texts.syncsEveryExplained)}
        />
        <SettingsValue
          label={t(texts.photoDownload)}
          value={t(photos ?? texts.wifiOnly)}
          hint={t(texts.photoDownloadExplained)}
        />
      </SettingsGroup>
      <SettingsGroup title={t(texts.resetLocalData)} description={t(texts.resetExplained)}>
        <Row>
          <ResetLocalData />
        </Row>
      </SettingsGroup>
    </SettingsPage>
  );
}
