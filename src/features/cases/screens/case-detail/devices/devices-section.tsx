import { mdiNoteEditOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { type CaseDetail, devicesOfCurrentCycle } from '../../../data/detail/case-detail.ts';
import { openDiagnosis } from '../../diagnosis/open-diagnosis.tsx';
import { DeviceCard } from './device-card.tsx';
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
    <Section
      title={t(texts.devices)}
      action={
        mayDiagnose && {
          label: t(texts.editDiagnosis),
          icon: mdiNoteEditOutline,
          onPress: () => openDiagnosis(container, summary),
          testId: 'case-diagnose',
        }
      }
      empty={devices.length === 0 && t(texts.noDevices)}
      open
    >
      {devices.map((device) => (
        <DeviceCard key={device.id} repair={summary} device={device} />
      ))}
    </Section>
  );
}
