import { mdiNoteEditOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { type CaseDetail, devicesOfCurrentCycle } from '../../../data/detail/case-detail.ts';
import { openDiagnosis } from '../../diagnosis/open-diagnosis.tsx';
import { DeviceCard } from './device-card.tsx';
import styles from './devices-section.module.css';
import * as texts from './texts.ts';

/** The devices that a repair is about: what is wrong with each, what was found, and what the customer said. */
export function DevicesSection({ detail }: { detail: CaseDetail }) {
  const t = useText();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  const { summary } = detail;
  const devices = devicesOfCurrentCycle(detail);
  const isOpenToDiagnosis = summary.status === 'pending' || summary.status === 'inspected';
  const mayDiagnose = permissions.has('cases.edit') && isOpenToDiagnosis && devices.length > 0;
  return (
    <section className={styles.devices} aria-label={t(texts.devices)}>
      <header className={styles.header}>
        <h2 className={styles.title}>{t(texts.devices)}</h2>
        {mayDiagnose && (
          <IntentButton
            label={t(texts.editDiagnosis)}
            icon={mdiNoteEditOutline}
            variant="outline"
            size="m"
            onPress={() => openDiagnosis(container, summary)}
            testId="case-diagnose"
          />
        )}
      </header>
      {devices.length === 0 && <p>{t(texts.noDevices)}</p>}
      {devices.map((device) => (
        <DeviceCard key={device.id} repair={summary} device={device} />
      ))}
    </section>
  );
}
