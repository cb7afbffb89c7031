import type { CaseDevice } from '../detail/case-device.ts';
import { emptyDevice, type IntakeDeviceDraft } from '../intake/intake-form-state.ts';
import { isPicked, type OfferedProblem } from '../intake/problem-picks.ts';

/** A stored device as the intake's form shows it, so that it can be corrected there. */
export function draftOfDevice(device: CaseDevice, offered: readonly OfferedProblem[]): IntakeDeviceDraft {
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
    ...splitProblem(device, offered),
  };
}

/**
 * The faults of a device are stored as one text: the labels of the picked ones, in the language of the intake, then
 * the typed ones. This separates them again. If the labels have changed since, the whole text counts as typed.
 */
function splitProblem(
  { reportedProblem, reportedProblemIds }: CaseDevice,
  offered: readonly OfferedProblem[],
): Pick<IntakeDeviceDraft, 'problemIds' | 'problemLabels' | 'problemText'> {
  const labels = offered
    .filter(({ id }) => !id || reportedProblemIds.includes(id))
    .flatMap(({ label }) => Object.values(label));
  const problemLabels: string[] = [];
  let problemText = reportedProblem.trim();
  const nextPicked = () =>
    labels.find((label) => problemText === label || problemText.startsWith(`${label}, `));
  for (let picked = nextPicked(); picked; picked = nextPicked()) {
    problemLabels.push(picked);
    problemText = problemText.slice(picked.length + 2);
  }
  const picks = { problemIds: reportedProblemIds, problemLabels };
  const isWhole = reportedProblemIds.every((id) =>
    offered.some((problem) => problem.id === id && isPicked(picks, problem.label)),
  );
  return isWhole
    ? { ...picks, problemText }
    : { problemIds: [], problemLabels: [], problemText: reportedProblem.trim() };
}
