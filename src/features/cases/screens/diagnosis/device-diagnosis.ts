import { sameValue } from '#core/data/same-value.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { text } from '#core/l10n/text.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { numberIn } from '#core/money/typed-number.ts';
import { tooLong, wrongAmount, wrongReason } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { type CaseDetail, devicesOfCurrentCycle } from '../../data/detail/case-detail.ts';
import type { CaseDevice } from '../../data/detail/case-device.ts';
import { type DiagnosisEntry, storedDiagnosis } from '../../data/workflow/save-diagnosis.ts';

/** The diagnosis of one device as it is typed. */
export interface DeviceDiagnosis {
  /** The device's id. */
  readonly id: string;
  readonly diagnosis: string;
  readonly notRepairable: boolean;
  readonly reason: string;
  readonly proposedRepair: string;
  readonly laborPrice: TypedNumber;
  readonly proposedPrice: TypedNumber;
}

/**
 * The devices whose price the customer has not answered. If they answer while the form is open, their device stays in
 * it, so that nothing typed disappears.
 */
export function devicesToDiagnose(detail: CaseDetail, opened = detail): CaseDevice[] {
  const begun = opened.devices.filter(isUnanswered).map(({ id }) => id);
  return devicesOfCurrentCycle(detail).filter((device) => begun.includes(device.id) || isUnanswered(device));
}

function isUnanswered({ decision }: CaseDevice): boolean {
  return decision !== 'accepted' && decision !== 'refused';
}

export function diagnosisOf(device: CaseDevice): DeviceDiagnosis {
  const { itemId: id, notRepairableReason: reason, ...known } = storedDiagnosis(device);
  const { laborPrice } = known;
  // Whoever brought the device back was promised a repair without labour.
  const proposedPrice = known.proposedPrice ?? (device.laborFree ? 0 : undefined);
  return {
    ...known,
    id,
    reason,
    laborPrice: laborPrice ?? undefined,
    proposedPrice,
  };
}

/**
 * The diagnoses that somebody has filled in; the other devices can wait. If none is filled in, all are returned, so
 * that the form says what is missing.
 */
export function begunDiagnoses(
  typed: readonly DeviceDiagnosis[],
  devices: readonly CaseDevice[],
): readonly DeviceDiagnosis[] {
  const changed = changedDiagnoses(typed, devices);
  const begun = typed.filter((one) => one.diagnosis.trim() || changed.includes(one));
  return begun.length > 0 ? begun : typed;
}

/**
 * The diagnoses that have to be whole now. Beside one that somebody works on, another stays as it is, such as that of a device
 * whose price nobody knows yet.
 */
export function diagnosesToCheck(
  typed: readonly DeviceDiagnosis[],
  devices: readonly CaseDevice[],
): readonly DeviceDiagnosis[] {
  const changed = changedDiagnoses(typed, devices);
  return changed.length > 0 ? changed : begunDiagnoses(typed, devices);
}

function changedDiagnoses(typed: readonly DeviceDiagnosis[], devices: readonly CaseDevice[]) {
  const known = devices.map(diagnosisOf);
  return typed.filter((one) => !known.some((former) => sameValue(former, one)));
}

export function diagnosisEntry({ id: itemId, reason, ...typed }: DeviceDiagnosis): DiagnosisEntry {
  return {
    ...typed,
    itemId,
    laborPrice: numberIn(typed.laborPrice) ?? null,
    proposedPrice: numberIn(typed.proposedPrice) ?? null,
    notRepairableReason: reason,
  };
}

const describeFault = text(
  'Décrivez la panne constatée.',
  'Describe the diagnosed problem.',
  'صِف العطل الذي تم اكتشافه.',
);
const givePrice = text(
  'Saisissez un prix proposé valide.',
  'Enter a valid proposed price.',
  'أدخل سعرًا مقترحًا صالحًا.',
);

/** What is wrong with a typed diagnosis. Fields that are hidden are not checked. */
export function checkDiagnosis(typed: DeviceDiagnosis, maySetPrice: boolean): Problems<DeviceDiagnosis> {
  const problems = {
    diagnosis: typed.diagnosis.trim() ? tooLong(typed.diagnosis, textLimits.repair.diagnosis) : describeFault,
  };
  if (typed.notRepairable) {
    return { ...problems, reason: wrongReason(typed.reason) };
  }
  return {
    ...problems,
    proposedRepair: tooLong(typed.proposedRepair, textLimits.repair.diagnosis),
    ...(maySetPrice && {
      laborPrice: wrongAmount(typed.laborPrice, { mayBeZero: true, centimes: true }),
      proposedPrice:
        typeof typed.proposedPrice === 'number'
          ? wrongAmount(typed.proposedPrice, { mayBeZero: true })
          : givePrice,
    }),
  };
}
