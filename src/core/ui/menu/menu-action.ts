import type { Intent } from '../actions/intent-button.tsx';

/** An entry of a menu. */
export interface MenuAction {
  label: string;
  icon?: string | undefined;
  /** Without it the entry is shown disabled. */
  onPress?: (() => unknown) | undefined;
  intent?: Intent | undefined;
  /** One of several: the entry carries a check mark while true. */
  checked?: boolean;
  /** A second line: why the entry is disabled, what it does. */
  tooltip?: string | undefined;
  /** Stands apart from the entries before it. */
  apart?: boolean;
  testId?: string | undefined;
}
