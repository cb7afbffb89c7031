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
  const unsaved = Object.entries(changes).filter(
    ([field, value]) => !sameValue(value, record[field as keyof T]),
  );
  // What is saved is no change any more, and must not hide what others make of it later.
  if (unsaved.length < Object.keys(changes).length) setChanges(Object.fromEntries(unsaved) as Partial<T>);
  return {
    draft: { ...record, ...changes },
    dirty: unsaved.length > 0,
    /** The setter of one field. */
    set:
      <K extends keyof T>(field: K) =>
      (value: T[K]) =>
        setChanges((before) => ({ ...before, [field]: value })),
    reset: () => setChanges({}),
  };
}
