import { mdiNoteEditOutline, mdiPlus } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { type CaseDetail, devicesOfCurrentCycle } from '../../../data/detail/case-detail.ts';
import { tooManyDevices } from '../../../data/edits/case-edit-refused.ts';
import { MOST_DEVICES } from '../../../data/intake/intake-form-state.ts';
import { awaitsAnswer } from '../../../data/workflow/case-transitions.ts';
import { openDiagnosis } from '../../diagnosis/open-diagnosis.tsx';
import { openEditDevice } from '../../edits/edit-device-dialog.tsx';
import { addDevice } from '../../edits/texts.ts';
import { DeviceCard } from './device-card.tsx';
import * as texts from './texts.ts';

/** The devices of the current cycle, each with its fault, its diagnosis and the customer's answer. */
export function DevicesSection({ detail }: { detail: CaseDetail }) {
  const t = useText();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  const { summary } = detail;
  const devices = devicesOfCurrentCycle(detail);
  const mayAdd = permissions.has('cases.edit') && awaitsAnswer(summary.status);
  const mayDiagnose = mayAdd && devices.length > 0;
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
        <DeviceCard key={device.id} detail={detail} device={device} />
      ))}
      {mayAdd && <AddDevice detail={detail} isFull={devices.length >= MOST_DEVICES} />}
    </Section>
  );
}

function AddDevice({ detail, isFull }: { detail: CaseDetail; isFull: boolean }) {
  const t = useText();
  const container = useContainer();
  if (isFull) return <Note testId="case-item-max">{t(tooManyDevices)}</Note>;
  return (
    <Row>
      <IntentButton
        label={t(addDevice)}
        icon={mdiPlus}
        variant="transparent"
        size="m"
        onPress={() => openEditDevice(container, detail)}
        testId="case-item-add"
      />
    </Row>
  );
}
