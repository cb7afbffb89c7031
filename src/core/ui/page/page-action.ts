import type { Action, Intent } from '../actions/intent-button.tsx';

/** Something that can be done on a page. Where it stands, as a button, an icon or in the menu, follows the width. */
export interface PageAction extends Action {
  intent?: Intent;
  /** Shown on the button, for example "Ctrl+P"; `useShortcuts` makes it work. */
  shortcut?: string;
  /** Keeps its icon in a phone's bar, where the other actions go to the menu. */
  pinned?: boolean;
  /** More than the label says, or why the action is disabled. */
  tooltip?: string | undefined;
}
