import { isChanged, mergeChanges } from '#core/data/merge-changes.ts';
import { sameValue } from '#core/data/same-value.ts';

/** A record while somebody edits it. */
export interface EditedRecord<T> {
  /** The record as it was last seen. */
  readonly record: T;
  /** What counts as unchanged: the record, or what was just saved of it. */
  readonly before: T;
  readonly values: T;
}

export function beginEditing<T>(record: T): EditedRecord<T> {
  return { record, before: record, values: record };
}

/** Takes in what others made of the record meanwhile. Where the user has changed something, that stays. */
export function withNews<T extends object>(edited: EditedRecord<T>, record: T): EditedRecord<T> {
  if (sameValue(record, edited.record)) return edited;
  return { record, before: record, values: mergeChanges(edited.before, edited.values, record) };
}

/** What was saved is no change any more, even where the record still has to come in, or comes in tidied up. */
export function asSaved<T extends object>(edited: EditedRecord<T>, sent: EditedRecord<T>): EditedRecord<T> {
  if (!sameValue(edited.record, sent.record)) return beginEditing(edited.record);
  return { ...edited, before: sent.values, values: sent.values };
}

/** The fields whose values differ from what they were. */
export function changesOf<T extends object>({ before, values }: EditedRecord<T>): Partial<T> {
  const names = Object.keys(values) as (keyof T)[];
  const changed = names.filter((name) => isChanged(before[name], values[name]));
  return Object.fromEntries(changed.map((name) => [name, values[name]])) as Partial<T>;
}
