import { createContext, type ReactNode } from 'react';
import type { PageAction } from './page-action.ts';

interface ShellAction extends PageAction {
  /** Takes the place of the plain icon button in the bar, such as a bell with its count. */
  button?: ReactNode;
}

/** What the app's shell lends to the bars of its pages, where it has no bar of its own. */
export interface Shell {
  /** At the end of a phone's bar, 48 px each: branch, sync, account. */
  tools?: readonly ReactNode[];
  /** The most important first. Those for which a phone's bar has no room go to its menu. */
  actions?: readonly ShellAction[];
  /** On a phone, floats over pages that have no primary action of their own. */
  floating?: PageAction | undefined;
}

/** Provided around the pages of the shell; a page elsewhere, such as the sign-in, has none. */
export const ShellContext = createContext<Shell | undefined>(undefined);
