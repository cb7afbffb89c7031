import { useState } from 'react';
import { sameValue } from '#core/data/same-value.ts';

/**
 * What a form edits: a record with the user's changes laid over it, so that news of the record still come in where
 * nothing was changed.
 *
 *     const form = useDraft({ name: customer.name, note: customer.note });
 *     <TextField label={t(name)} value={form.draft.name} onChange={form.set('name')} />
 *     <SaveBar dirty={form.dirty} save={save} onDiscard={form.reset} />
 */
export function useDraft<T extends object>(record: T) {
  const [changes, setChanges] = useState<Partial<T>>({});
  const draft: T = { ...record, ...changes };
  return {
    draft,
    dirty: !sameValue(draft, record),
    /** The setter of one field. */
    set:
      <K extends keyof T>(field: K) =>
      (value: T[K]) =>
        setChanges((before) => ({ ...before, [field]: value })),
    reset: () => setChanges({}),
  };
}
