import type { Text } from '#core/l10n/text.ts';
import type { Problems } from './form-problems.ts';

/** What a form does with its values. */
export interface FormRules<T, Result> {
  /**
   * What the form is about, where neither the address of its page nor what its dialog was opened with says it: the role that
   * was picked on the page of all roles, the visit for which a repair is handed over. With another one the form begins anew.
   */
  of?: string | number | undefined;
  /** What is wrong with the values. It is asked when somebody first saves, and from then on at every change. */
  check?: (values: T) => Problems<T>;
  /** Saves the values. `false` when nothing was saved after all, as when the user took a question back. */
  save: (values: T, attempt: SaveAttempt<T>) => Promise<Result | false>;
  /** Gets what `save` gave while the form is on the screen: the place to close it. */
  done?: ((result: Result) => unknown) | undefined;
  /**
   * Which fields a failure of `save` is about, as the values are now; nothing where it is about none. It is told there, as
   * what the server refuses is by itself: `(error) => (error instanceof PhoneAlreadyUsed ? { phone: error } : undefined)`.
   */
  refused?: (error: unknown, values: T) => Problems<T> | undefined;
  /** Said of a failure that has no words of its own, such as a fault in the app. */
  failed?: Text;
  /** What somebody was interrupted in, and the record as they saw it then. */
  left?: { readonly before: T; readonly values: T } | undefined;
  /** What is typed is kept apart from the form, through the lock too: kept twice, it could be saved twice. */
  hasDraft?: boolean;
}

interface SaveAttempt<T> {
  /**
   * For the new row, or as the key of the call. It stays the same while the same values are tried again: a payment whose
   * answer was lost is not booked twice.
   */
  readonly id: string;
  /**
   * Only the fields that the user has changed. A stored record gets these and nothing else: what others made of the rest
   * stays, also where this device has yet to hear of it.
   */
  readonly changes: Partial<T>;
  /** What the changes were made to: where the record has lines, `mergeChanges` makes them to the stored ones. */
  readonly before: T;
}
