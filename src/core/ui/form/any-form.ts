/** A form as its frame sees it, whatever it holds. */
export interface AnyForm {
  /** Something differs from what the form began with, or from what was last saved of it. */
  readonly dirty: boolean;
  readonly busy: boolean;
  /** How often somebody has tried to save. */
  readonly tries: number;
  /** What is kept of it until it is saved, where it has a draft. */
  readonly draft?: FormDraft;
  /** Checks the values and saves them, or shows what is wrong. */
  submit(): void;
  /** Checks the values without saving them, for something else that is done with them: true when nothing is wrong. */
  passes(): boolean;
  /** Takes back every change, and what was said of them. */
  discard(): void;
  /** The app is being locked: who typed this finds it again when they open the form anew. */
  interrupt(): void;
  /** What keeps the form from being saved, beside what its fields tell. To be asked once they are drawn. */
  messages(): FormMessages;
}

export interface FormMessages {
  /** What the last try failed with. */
  readonly failure: string | undefined;
  /** How many fields have to be corrected. */
  readonly problems: number;
  /** What is wrong with fields that do not show. */
  readonly others: readonly string[];
}

interface FormDraft {
  readonly isBlank: boolean;
  /** What is typed was kept on this device. */
  readonly isKept: boolean;
  /** It could not be, as on a full disk: it goes with the page. */
  readonly hasFailed: boolean;
  /** Asks, and empties the form; false when its user would rather keep it. */
  discard(): Promise<boolean>;
  /** Drops it with the page. Otherwise it is there when the form opens again. */
  end?(): Promise<void>;
}
