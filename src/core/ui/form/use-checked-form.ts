import { useState } from 'react';
import { formErrors } from '#core/api/form-errors.ts';
import { useErrorText } from '#core/l10n/error-text.ts';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import { useAction } from '../actions/use-action.ts';
import { useDraft } from './use-draft.ts';

/** What is wrong with a form's values, by field; `true` where something else on the page tells it. */
export type Problems<T> = Partial<Record<keyof T, Text | true | undefined>>;

interface Rules<T> {
  check?: (values: T) => Problems<T>;
  submit: (values: T) => Promise<unknown>;
}

/**
 * A form that is checked when it is first submitted, and from then on at every change. What the server refuses shows at
 * its field until that is changed; name the fields as the server does.
 *
 *     const form = useCheckedForm({ phone: '', password: '' }, { check: checkSignIn, submit: signIn });
 *     <PhoneField {...form.field('phone')} label={t(phone)} />
 *     {form.message && <Banner tone="danger" message={form.message} />}
 *     <IntentButton type="submit" label={t(signInLabel)} loading={form.busy} onPress={form.submit} />
 */
export function useCheckedForm<T extends object>(initial: T, { check = () => ({}), submit }: Rules<T>) {
  const t = useText();
  const errorText = useErrorText();
  const { draft: values, dirty, set: change, reset } = useDraft(initial);
  const [isChecked, setChecked] = useState(false);
  const [changed, setChanged] = useState<ReadonlySet<keyof T>>(new Set());
  const { busy, error: lastError, run } = useAction(submit);
  const [discardedError, discardError] = useState<unknown>();
  const error = lastError === discardedError ? undefined : lastError;

  const refused = formErrors(error, Object.keys(values) as (keyof T & string)[]);
  const failure = error === undefined ? undefined : errorText(error);
  const problems: Problems<T> = isChecked ? check(values) : {};

  function set<K extends keyof T>(name: K, value: T[K]): void {
    change(name)(value);
    setChanged((before) => new Set(before).add(name));
  }

  function errorOf(name: keyof T & string): string | undefined {
    const problem = problems[name];
    if (problem) return problem === true ? undefined : t(problem);
    return changed.has(name) ? undefined : refused?.fields[name];
  }

  return {
    values,
    /** Something differs from what the form began with. */
    dirty,
    set,
    busy,
    isChecked,
    error: errorOf,
    /** What the last try failed with. */
    failure: error,
    /** What went wrong beside the fields. */
    message: (refused ? refused.others.join('\n') : failure) || undefined,
    field: <K extends keyof T & string>(name: K) => ({
      value: values[name],
      onChange: (value: T[K]) => set(name, value),
      error: errorOf(name),
    }),
    /** Takes back every change, and what was said of them. */
    discard(): void {
      reset();
      setChecked(false);
      discardError(lastError);
    },
    submit(): void {
      setChecked(true);
      if (Object.values(check(values)).some(Boolean)) return;
      setChanged(new Set());
      void run(values);
    },
  };
}
