/*
 * Shows the devices of the current cycle, with the notes from the intake above them. With two or
 * more devices, a short list comes first, and a tap on a row scrolls to the matching card. For
 * this, `DevicesSection` keeps the card elements in a ref, by their place in the list. It also
 * decides from permission and status whether devices can be added or diagnosed, and leaves both to
 * dialogs.
 */
import { mdiNoteEditOutline, mdiPlus } from '@mdi/js';
import { useRef } from 'react';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { notes } from '#core/l10n/words.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import { DeviceFact } from '../../../components/device-fact.tsx';
import { type CaseDetail, devicesOfCurrentCycle } from '../../../data/detail/case-detail.ts';
import { type CaseDevice, caseDeviceName } from '../../../data/detail/case-device.ts';
import { tooManyDevices } from '../../../data/edits/case-edit-refused.ts';
import { MOST_DEVICES } from '../../../data/intake/intake-form-state.ts';
import { awaitsAnswer } from '../../../data/workflow/case-transitions.ts';
import { openDiagnosis } from '../../diagnosis/open-diagnosis.tsx';
import { openEditDevice } from '../../edits/edit-device-dialog.tsx';
import { addDevice } from '../../edits/texts.ts';
import { DeviceCard } from './device-card.tsx';
import { DeviceDecision } from './device-decision.tsx';
import * as texts from './texts.ts';

/**
 * What was noted at the intake, and the devices of the current cycle, each with its fault, its diagnosis and the customer's
 * answer.
 */
export function DevicesSection({ detail }: { detail: CaseDetail }) {
  const t = useText();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  const { summary } = detail;
  // Devices of earlier cycles are not part of this section, nor of the limit checked below.
  const devices = devicesOfCurrentCycle(detail);
  // Adding needs the permission and a repair for which `awaitsAnswer` holds. Once that is no
  // longer so, the cards stay but both buttons go.
  const mayAdd = permissions.has('cases.edit') && awaitsAnswer(summary.status);
  // A diagnosis needs the same, and at least one device to be about.
  const mayDiagnose = mayAdd && devices.length > 0;
  // The elements of the cards, at the same index as their devices. A ref fits here because storing
  // an element must not cause another render.
  const cards = useRef<(HTMLElement | null)[]>([]);
  // The short list and the cards are both made from `devices`, so their indexes agree: with three
  // devices, a tap on the second row passes 1 and scrolls to `cards.current[1]`. With a single
  // device there is no short list, as its card says it all.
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
      {detail.intakeNotes && <DeviceFact label={t(notes)} value={detail.intakeNotes} />}
      {devices.length > 1 && (
        <AtAGlance devices={devices} onPress={(index) => cards.current[index]?.scrollIntoView()} />
      )}
      {devices.map((device, index) => (
        <div
          key={device.id}
          ref={(card) => {
            // React passes null when a card goes away, so a slot can be empty. The `?.` before
            // `scrollIntoView` allows for that.
            cards.current[index] = card;
          }}
        >
          <DeviceCard detail={detail} device={device} />
        </div>
      ))}
      {mayAdd && <AddDevice detail={detail} isFull={devices.length >= MOST_DEVICES} />}
    </Section>
  );
}

interface AtAGlanceProps {
  devices: readonly CaseDevice[];
  /** Called with the place of a device. */
  onPress: (index: number) => void;
}

/** What became of each device, before one reads about them. */
function AtAGlance({ devices, onPress }: AtAGlanceProps) {
  // The rows carry the same name and decision as the cards, without the details.
  return (
    <Section testId="case-items-overview">
      {devices.map((device, index) => (
        <SectionRow
          key={device.id}
          label={<UserText>{caseDeviceName(device)}</UserText>}
          end={<DeviceDecision device={device} />}
          onPress={() => onPress(index)}
        />
      ))}
    </Section>
  );
}

/**
 * Offers to add a device, or says why that is not possible. The note takes the place of the button
 * as soon as the number of devices reaches `MOST_DEVICES`; with one fewer, the button is still
 * there.
 */
function AddDevice({ detail, isFull }: { detail: CaseDetail; isFull: boolean }) {
  const t = useText();
  const container = useContainer();
  if (isFull) return <Note testId="case-item-max">{t(tooManyDevices)}</Note>;
  // `openEditDevice` is called without a device here, which sets adding apart from the call in
  // `DeviceMenu`, where the device to edit is passed along.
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
