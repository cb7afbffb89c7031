import type { Action, Intent } from '../actions/intent-button.tsx';

/** An action of a page. Depending on the width it is a button, an icon, or an entry in the menu. */
export interface PageAction extends Action {
  intent?: Intent;
  /** Only shown on the button, such as "Ctrl+P". `useShortcuts` makes it work. */
  shortcut?: string;
  /** Keeps its icon in a phone's bar, while other actions go to the menu. */
  pinned?: boolean;
  /** Says more than the label, or why the action is disabled. */
  tooltip?: string | undefined;
  /** Never filled with colour: an answer such as « Accepté » would look like the state of its record. */
  isAnswer?: boolean;
}
