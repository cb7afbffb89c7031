/*
 * Shows one device of a repair in full: its fault, diagnosis, checks, decision, photos and parts.
 * Most of it comes straight from the device, while the photos are watched for the whole repair and
 * picked out by the device's id. The menu and the parts section also depend on the repair, whose
 * status decides what can still be changed.
 */
import { isClosedStatus } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { CasePartsSection } from '#features/parts/index.ts';
import { DeviceFact } from '../../../components/device-fact.tsx';
import { FunctionalChecksSummary } from '../../../components/functional-checks/functional-checks-summary.tsx';
import type { CaseDetail } from '../../../data/detail/case-detail.ts';
import { type CaseDevice, caseDeviceName } from '../../../data/detail/case-device.ts';
import { caseItemPhotosProvider } from '../../../data/detail/case-photos.ts';
import { fields } from '../../diagnosis/texts.ts';
import styles from './device-card.module.css';
import { DeviceCode } from './device-code.tsx';
import { DeviceDecision } from './device-decision.tsx';
import { DeviceMenu } from './device-menu.tsx';
import { DevicePhotos } from './device-photos.tsx';
import { SecretLine } from './secret-line.tsx';
import { noDiagnosis } from './texts.ts';

/** One device with its fault, its diagnosis and its price. */
export function DeviceCard({ detail, device }: { detail: CaseDetail; device: CaseDevice }) {
  const t = useText();
  const { summary: repair } = detail;
  // The provider holds a map from device id to photos. The empty list covers both a map that is
  // not there yet and a device without photos, and the photo block is left out in both cases.
  const photos = useWatch(caseItemPhotosProvider(repair.id)).data?.get(device.id) ?? [];
  const { itemIndex, decision, checksIntake, checksHandover } = device;
  const name = caseDeviceName(device);
  // The start of the test ids on this card. The device with index 2 gets `case-item-2`,
  // `case-item-2-checks` and `case-item-2-decision`.
  const key = `case-item-${itemIndex}`;
  // A missing diagnosis is pointed out with a note, while a missing proposal is just left out. The
  // reason also needs the decision `not_repairable`, so one that is still stored after the
  // decision changed does not show. One set of checks, from intake or handover, is enough for the
  // summary. `isOver` follows the status of the repair, not the decision about this device.
  return (
    <Section
      title={name}
      end={
        <>
          <DeviceCode device={device} />
          <DeviceMenu detail={detail} device={device} />
        </>
      }
      testId={key}
    >
      <DeviceFact label={t(fields.reportedProblem)} value={device.reportedProblem} />
      {device.diagnosis ? (
        <DeviceFact label={t(fields.diagnosis)} value={device.diagnosis} />
      ) : (
        <Note size="m">{t(noDiagnosis)}</Note>
      )}
      {device.proposedRepair && <DeviceFact label={t(fields.proposedRepair)} value={device.proposedRepair} />}
      {decision === 'not_repairable' && device.notRepairableReason && (
        <DeviceFact label={t(fields.reason)} value={device.notRepairableReason} />
      )}
      {(checksIntake || checksHandover) && (
        <div className={styles.checks} data-testid={`${key}-checks`}>
          <FunctionalChecksSummary intakeValues={checksIntake} handoverValues={checksHandover} />
        </div>
      )}
      <SecretLine repair={repair} device={device} />
      <p className={styles.decision} data-testid={`${key}-decision`}>
        <DeviceDecision device={device} />
      </p>
      {photos.length > 0 && <DevicePhotos name={name} itemIndex={itemIndex} photos={photos} />}
      <div className={styles.parts}>
        <CasePartsSection caseId={repair.id} caseItemId={device.id} isOver={isClosedStatus(repair.status)} />
      </div>
    </Section>
  );
}
