import { refusedFields } from '#core/api/refused-fields.ts';
import { useErrorText } from '#core/l10n/use-error-text.ts';
import type { FormMessages } from './any-form.ts';
import { type FieldMessages, problemMessages, standingRefusals } from './form-problems.ts';
import type { FormRules } from './form-rules.ts';
import { useProblemText } from './use-problem-text.ts';

interface Tried<T> {
  readonly values: T;
  /** The values are checked at every change: somebody has tried to save them. */
  readonly isChecked: boolean;
  /** What was last sent, and what that failed with. */
  readonly sent: T | undefined;
  readonly failure: unknown;
}

/** What is wrong with the values of a form: by its own rules, and by what saving them failed with. */
export function useFormProblems<T extends object>(
  { check, refused, failed }: Pick<FormRules<T, never>, 'check' | 'refused' | 'failed'>,
  { values, isChecked, sent = values, failure }: Tried<T>,
) {
  const say = useProblemText();
  const errorText = useErrorText();
  const found = (): FieldMessages => problemMessages(say, check?.(values) ?? {});

  const ownRefusal = failure === undefined ? undefined : refused?.(failure, values);
  const refusals = refusedFields(failure) ?? (ownRefusal && problemMessages(say, ownRefusal));
  const told = new Map([
    ...standingRefusals(refusals ?? new Map(), sent, values),
    ...(isChecked ? found() : []),
  ]);
  // Fields say that they are there while they are drawn. What none of them tells stands by the buttons, drawn last.
  const shown = new Set<string>();

  return {
    areNone: () => found().size === 0,
    /** What a field tells. */
    of(path: string): string | undefined {
      shown.add(path);
      return told.get(path);
    },
    /** Whether something is wrong with a line, or in it. */
    areIn: (line: string) => [...told.keys()].some((path) => path === line || path.startsWith(`${line}.`)),
    messages: (): FormMessages => ({
      failure: failure === undefined || refusals ? undefined : errorText(failure, failed),
      problems: told.size,
      others: [...told].flatMap(([path, words]) => (words && !shown.has(path) ? [words] : [])),
    }),
  };
}
