import type { Intent } from '../actions/intent-button.tsx';

/** An entry of a menu. */
export interface MenuAction {
  label: string;
  icon?: string | undefined;
  /** Without it the entry is disabled. */
  onPress?: (() => unknown) | undefined;
  intent?: Intent | undefined;
  /** For entries that can be on or off: shows a check mark if true. */
  checked?: boolean;
  /** A second line: why the entry is disabled, or what it does. */
  tooltip?: string | undefined;
  /** Separated from the entries before it. */
  apart?: boolean;
  testId?: string | undefined;
}
