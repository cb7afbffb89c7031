import type { Text } from '#core/l10n/text.ts';
import type { Problems } from './form-problems.ts';

/** What happens with a form's values. */
export interface FormRules<T, Result> {
  /**
   * What the form is about. In a dialog: what is done, and with which record, as in `payment ${repair.id}`. On a page, whose
   * address says that, only the record that is selected among several, such as `role.id`. When it changes, the form starts
   * again.
   */
  of?: string | number | undefined;
  /** Returns the problems with the values. Called when somebody first saves, and after that with every change. */
  check?: (values: T) => Problems<T>;
  /** Saves the values. Returns `false` if nothing was saved, for instance because the user answered no to a question. */
  save: (values: T, attempt: SaveAttempt<T>) => Promise<Result | false>;
  /** Called with the result of `save` while the form is on the screen. Close the form here. */
  done?: ((result: Result) => unknown) | undefined;
  /**
   * Assigns a failure of `save` to fields, which then show it: `(error) => (error instanceof PhoneAlreadyUsed ? { phone: error
   * } : undefined)`. The server's objections are assigned automatically.
   */
  refused?: (error: unknown, values: T) => Problems<T> | undefined;
  /** The message for failures without words of their own, such as a fault of the app. */
  failed?: Text;
  /** Values from an interrupted form, with the record as its author saw it. */
  left?: { readonly before: T; readonly values: T } | undefined;
  /**
   * The form has a draft, which also survives the lock. Its values must not be kept a second time, as they could then be saved
   * twice.
   */
  hasDraft?: boolean;
}

interface SaveAttempt<T> {
  /**
   * The id for the new row, or for the call to the server. Trying the same values again uses the same id, so that a payment
   * whose answer was lost is not booked twice.
   */
  readonly id: string;
  /**
   * Only the fields that the user has changed. Save just these, so that changes of others to the rest are kept, even those
   * that this device has not heard of yet.
   */
  readonly changes: Partial<T>;
  /**
   * The values before the user's changes. If the record has lines, `mergeChanges` needs them to apply the changes to the
   * stored lines.
   */
  readonly before: T;
}
