import { isChanged, mergeChanges } from '#core/data/merge-changes.ts';
import { sameValue } from '#core/data/same-value.ts';

/** A record that is being edited. */
export interface EditedRecord<T> {
  /** The latest version of the record. */
  readonly record: T;
  /** What the values are compared with: the record, or what was just saved. */
  readonly before: T;
  readonly values: T;
}

export function beginEditing<T>(record: T): EditedRecord<T> {
  return { record, before: record, values: record };
}

/** Adds changes that others have made to the record. Fields that the user has changed keep their values. */
export function withNews<T extends object>(edited: EditedRecord<T>, record: T): EditedRecord<T> {
  if (sameValue(record, edited.record)) return edited;
  return { record, before: record, values: mergeChanges(edited.before, edited.values, record) };
}

/** Treats the saved values as unchanged, even before the record is updated, or if it is stored slightly differently. */
export function asSaved<T extends object>(edited: EditedRecord<T>, sent: EditedRecord<T>): EditedRecord<T> {
  if (!sameValue(edited.record, sent.record)) return beginEditing(edited.record);
  return { ...edited, before: sent.values, values: sent.values };
}

/** The fields that the user has changed. */
export function changesOf<T extends object>({ before, values }: EditedRecord<T>): Partial<T> {
  const names = Object.keys(values) as (keyof T)[];
  const changed = names.filter((name) => isChanged(before[name], values[name]));
  return Object.fromEntries(changed.map((name) => [name, values[name]])) as Partial<T>;
}
