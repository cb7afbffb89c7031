/** A form as its page or dialog sees it, whatever it contains. */
export interface AnyForm {
  /** Whether the values differ from the original or last saved ones. */
  readonly dirty: boolean;
  /** Saving takes long enough to be noticed. */
  readonly busy: boolean;
  isSaving(): boolean;
  /** How often somebody has tried to save in vain. */
  readonly tries: number;
  /** The error of the last try. */
  readonly failure: unknown;
  /** The form's draft, if it has one. */
  readonly draft?: FormDraft;
  /** Checks the values, and saves them or shows the problems. */
  submit(): void;
  /** Checks the values without saving them, before another use of them. Returns true if there are no problems. */
  passes(): boolean;
  /** Undoes all changes and removes the messages about them. */
  discard(): void;
  /**
   * Called when the app is locked: keeps the values for their author, who finds them when they open the form again. Undefined
   * for a dialog that does not say what it is about.
   */
  readonly interrupt: (() => void) | undefined;
  /** The reasons why the form was not saved, apart from those shown at its fields. Call it after the fields are drawn. */
  messages(): FormMessages;
}

export interface FormMessages {
  /** The error of the last try. */
  readonly failure: string | undefined;
  /** The number of fields that have to be corrected. */
  readonly problems: number;
  /** Problems with fields that are not on the screen. */
  readonly others: readonly string[];
}

interface FormDraft {
  readonly isBlank: boolean;
  /** The values are stored on this device. */
  readonly isKept: boolean;
  /** Storing failed, for instance because the disk is full. The values will be lost with the page. */
  readonly hasFailed: boolean;
  /** Empties the form after a question. Returns false if the user refuses. */
  discard(): Promise<boolean>;
  /** Deletes the draft when the page closes. Otherwise it is there when the form is opened again. */
  end?(): Promise<void>;
}
