import { state } from '#core/providers/index.ts';
import type { MenuAction } from './menu-action.ts';

export interface OpenMenu {
  readonly actions: readonly MenuAction[];
  /** The button that it belongs to, or where the pointer is. */
  readonly anchor: Element | { getBoundingClientRect(): DOMRect };
  /** Of the button. */
  readonly id?: string;
}

/** The one menu that is open. */
export const openMenuProvider = state<OpenMenu | undefined>('openMenu', () => undefined);
