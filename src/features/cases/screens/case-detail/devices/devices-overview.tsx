/*
 * Shows a list of devices with nothing to edit. The caller picks the devices, and each becomes a
 * section of its own with its facts, decision, warranty, photos and parts. Photos and part lines
 * are watched by the id of the repair and then narrowed down to the device, so the sections share
 * the same two sources.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { casePartLinesProvider } from '#features/parts/data/index.ts';
import { DeviceFact } from '../../../components/device-fact.tsx';
import { type CaseDevice, caseDeviceName } from '../../../data/detail/case-device.ts';
import { caseItemPhotosProvider } from '../../../data/detail/case-photos.ts';
import { fields } from '../../diagnosis/texts.ts';
import { warrantyUntil as warrantyUntilText } from '../texts.ts';
import { DeviceCode } from './device-code.tsx';
import { DeviceDecision } from './device-decision.tsx';
import { DevicePhotos } from './device-photos.tsx';
import * as texts from './texts.ts';

interface DevicesOverviewProps {
  caseId: string;
  /**
   * Shown as given, in this order. An empty list brings up the text for no devices.
   */
  devices: readonly CaseDevice[];
}

/** A list of devices to read only: their faults, the work done and its price, and how they came in. */
export function DevicesOverview({ caseId, devices }: DevicesOverviewProps) {
  const t = useText();
  return (
    <Section
      title={t(texts.devices)}
      empty={devices.length === 0 && t(texts.noDevices)}
      open
      testId="case-cycle-items"
    >
      {devices.map((device) => (
        <DeviceOverview key={device.id} caseId={caseId} device={device} />
      ))}
    </Section>
  );
}

function DeviceOverview({ caseId, device }: { caseId: string; device: CaseDevice }) {
  const t = useText();
  const format = useFormats();
  const { id, itemIndex, diagnosis, reportedProblem, warrantyUntil } = device;
  const name = caseDeviceName(device);
  // Empty both before the photos have been read and for a device that has none.
  const photos = useWatch(caseItemPhotosProvider(caseId)).data?.get(id) ?? [];
  // A missing diagnosis is left out without a word, whereas `DeviceCard` puts a note in its place.
  // The test id is built from the device's id, not from its index as on that card.
  return (
    <Section title={name} end={<DeviceCode device={device} />} testId={`case-cycle-item-${id}`}>
      <DeviceFact label={t(fields.reportedProblem)} value={reportedProblem} />
      {diagnosis && <DeviceFact label={t(fields.diagnosis)} value={diagnosis} />}
      <Row>
        <DeviceDecision device={device} />
        {warrantyUntil && <Note size="m">{t(warrantyUntilText, { date: format.day(warrantyUntil) })}</Note>}
      </Row>
      {photos.length > 0 && <DevicePhotos name={name} itemIndex={itemIndex} photos={photos} />}
      <Parts caseId={caseId} itemId={id} />
    </Section>
  );
}

/**
 * The parts used for one device, for those who may see parts. It has no heading and no text for an
 * empty list, so a device without parts adds nothing to its section.
 */
function Parts({ caseId, itemId }: { caseId: string; itemId: string }) {
  const format = useFormats();
  const maySee = useWatch(currentPermissionsProvider).has('parts.view');
  // These are the lines of the whole repair. They are watched before the permission is checked,
  // because a hook must not come after an early return.
  const lines = useWatch(casePartLinesProvider(caseId)).data ?? [];
  if (!maySee) return null;
  // Keeps the lines that belong to this device. A line with quantity 2 reads as 2 × and the name,
  // and its amount is `lineTotal` as read, not worked out here. The name sits in a `bdi`, so its
  // direction cannot reorder the quantity beside it.
  return lines
    .filter(({ caseItemId }) => caseItemId === itemId)
    .map(({ id, qty, name, lineTotal }) => (
      <SectionRow
        key={id}
        label={
          <span>
            {format.quantity(qty)} × <bdi>{name}</bdi>
          </span>
        }
        end={<MoneyText amount={lineTotal} />}
        testId={`case-cycle-part-${id}`}
      />
    ));
}
