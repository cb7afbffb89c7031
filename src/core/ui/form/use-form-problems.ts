import { refusedFields } from '#core/api/refused-fields.ts';
import { useErrorText } from '#core/l10n/use-error-text.ts';
import type { FormMessages } from './any-form.ts';
import { type FieldMessages, problemMessages, standingRefusals } from './form-problems.ts';
import type { FormRules } from './form-rules.ts';
import { useProblemText } from './use-problem-text.ts';

interface Tried<T> {
  readonly values: T;
  /** Whether every change is checked, which starts with the first try to save. */
  readonly isChecked: boolean;
  /** The values that were last sent, and the error. */
  readonly sent: T | undefined;
  readonly failure: unknown;
}

/** The problems with a form's values, both from its own rules and from the last failure. */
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
  // Each field registers when it is drawn. Messages that no field shows appear next to the buttons, which are drawn last.
  const shown = new Set<string>();

  return {
    areNone: () => found().size === 0,
    /** A field's error message. */
    of(path: string): string | undefined {
      shown.add(path);
      return told.get(path);
    },
    /** Whether there is an error in a line or about it. */
    areIn: (line: string) => [...told.keys()].some((path) => path === line || path.startsWith(`${line}.`)),
    messages: (): FormMessages => ({
      failure: failure === undefined || refusals ? undefined : errorText(failure, failed),
      problems: told.size,
      others: [...told].flatMap(([path, words]) => (words && !shown.has(path) ? [words] : [])),
    }),
  };
}
