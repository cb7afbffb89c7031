import type { Text } from '#core/l10n/text.ts';
import type { CommonProblem } from '#core/shop/common-problems.ts';
import type { IntakeDeviceDraft } from './intake-form-state.ts';

type Picks = Pick<IntakeDeviceDraft, 'problemIds' | 'problemLabels'>;

/** A fault that can be picked. Those that the app suggests by itself have no id. */
export interface OfferedProblem {
  readonly id?: string;
  readonly label: Text;
}

/** The fault may have been picked while the app was in another language. */
const isNamed = (label: Text, picked: string) => Object.values(label).includes(picked);

export const isPicked = ({ problemLabels }: Picks, label: Text): boolean =>
  problemLabels.some((picked) => isNamed(label, picked));

/** The shop's usual faults of this kind of device, the most frequent first. */
export function usualProblems(
  { categoryId }: Pick<IntakeDeviceDraft, 'categoryId'>,
  known: readonly CommonProblem[],
): readonly CommonProblem[] {
  return known.filter(({ deviceCategoryId }) => !deviceCategoryId || deviceCategoryId === categoryId);
}

/**
 * The faults to choose from: the first usual ones, or those that the app suggests, then what was picked before somebody chose another kind. So
 * everything that is picked can be seen, until it is unticked.
 */
export function offeredProblems(
  picks: Picks,
  usual: readonly CommonProblem[],
  known: readonly CommonProblem[],
  builtIn: readonly Text[],
): OfferedProblem[] {
  const offered: readonly OfferedProblem[] = usual.length > 0 ? usual : builtIn.map((label) => ({ label }));
  const hidden = picks.problemLabels.filter((picked) => !offered.some(({ label }) => isNamed(label, picked)));
  return [
    ...offered,
    ...hidden.map(
      (picked) =>
        known.find(({ label }) => isNamed(label, picked)) ?? {
          label: { fr: picked, en: picked, ar: picked },
        },
    ),
  ];
}

/** Picks a fault, or unticks it. Kinds of devices can have faults of the same name: all of them go, as one was shown. */
export function withToggled(
  picks: Picks,
  { id, label }: OfferedProblem,
  { name, known }: { readonly name: string; readonly known: readonly CommonProblem[] },
): Picks {
  const { problemIds, problemLabels } = picks;
  if (!isPicked(picks, label)) {
    return { problemLabels: [...problemLabels, name], problemIds: id ? [...problemIds, id] : problemIds };
  }
  const gone = known.filter((problem) => Object.values(label).some((one) => isNamed(problem.label, one)));
  const left = problemLabels.filter((picked) => !isNamed(label, picked));
  const isLeft = (picked: string) => picked !== id && !gone.some((problem) => problem.id === picked);
  return { problemLabels: left, problemIds: left.length > 0 ? problemIds.filter(isLeft) : [] };
}
