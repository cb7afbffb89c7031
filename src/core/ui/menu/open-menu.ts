import { state } from '#core/providers/index.ts';
import type { MenuAction } from './menu-action.ts';

export interface OpenMenu {
  readonly actions: readonly MenuAction[];
  /** The menu's button, or the position of the pointer. */
  readonly anchor: Element | { getBoundingClientRect(): DOMRect };
  /** The id of the button. */
  readonly id?: string;
}

/** The open menu. There is at most one. */
export const openMenuProvider = state<OpenMenu | undefined>('openMenu', () => undefined);
