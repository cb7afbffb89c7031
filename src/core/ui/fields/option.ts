/** One of the things that a choice field offers. */
export interface Option<T> {
  value: T;
  label: string;
  /** A second line in smaller letters, in lists and beside radio buttons. */
  detail?: string | undefined;
  icon?: string;
  disabled?: boolean;
  testId?: string;
}
