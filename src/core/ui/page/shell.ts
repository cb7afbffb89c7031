import { createContext, type ReactNode } from 'react';
import type { PageAction } from './page-action.ts';

interface ShellAction extends PageAction {
  /** Shown in the bar in place of the plain icon button, such as a bell with a count. */
  button?: ReactNode;
}

/** What the app's shell adds to the bars of its pages, if it has no bar of its own. */
export interface Shell {
  /** Shown at the end of a phone's bar, 48 px each: branch, sync, account. */
  tools?: readonly ReactNode[];
  /** The most important first. If a phone's bar has no room for them, they go to its menu. */
  actions?: readonly ShellAction[];
  /** Floats above pages without a primary action of their own, on a phone. */
  floating?: PageAction | undefined;
}

/** Undefined for pages outside the shell, such as the sign-in. */
export const ShellContext = createContext<Shell | undefined>(undefined);
