import type { Language } from '#core/l10n/text.ts';
import type { CommonProblem } from '#core/shop/common-problems.ts';
import type { CaseDevice } from '../detail/case-device.ts';
import { emptyDevice, type IntakeDeviceDraft } from '../intake/intake-form-state.ts';

/** A stored device as the intake's form shows it, so that it can be corrected there. */
export function draftOfDevice(device: CaseDevice, problems: readonly CommonProblem[]): IntakeDeviceDraft {
  const { id, brand, model, color, serialImei, accessories } = device;
  const { condition, conditionNote, checksIntake } = device;
  return {
    ...emptyDevice(),
    id,
    categoryId: device.deviceCategoryId,
    brand: brand ?? '',
    model: model ?? '',
    color: color ?? '',
    serial: serialImei ?? '',
    accessories,
    condition,
    conditionNote: conditionNote ?? '',
    checks: checksIntake ?? {},
    ...splitProblem(device, problems),
  };
}

/**
 * The faults of a device are stored as one text: the labels of the picked ones, in the language of the intake, then
 * the typed ones. This separates them again. If the labels have changed since, the whole text counts as typed.
 */
function splitProblem(
  { reportedProblem, reportedProblemIds }: CaseDevice,
  known: readonly CommonProblem[],
): Pick<IntakeDeviceDraft, 'problemIds' | 'problemLabels' | 'problemText'> {
  const text = reportedProblem.trim();
  const picked = reportedProblemIds.map((id) => known.find((problem) => problem.id === id));
  for (const language of ['fr', 'en', 'ar'] satisfies Language[]) {
    const labels = picked.flatMap((problem) => (problem ? [problem.label[language]] : []));
    const start = labels.join(', ');
    if (labels.length === 0 || labels.length < picked.length || !text.startsWith(start)) continue;
    const rest = text.slice(start.length).replace(/^,\s*/, '');
    return { problemIds: reportedProblemIds, problemLabels: labels, problemText: rest };
  }
  return { problemIds: [], problemLabels: [], problemText: text };
}
