import type { Container } from '#core/providers/index.ts';
import { showModal } from '../modal/show-modal.ts';
import { ActionSheet } from './action-sheet.tsx';
import type { MenuAction } from './menu-action.ts';
import { openMenuProvider } from './open-menu.ts';

interface MenuOptions {
  /** What the actions are for. A sheet shows it as its title. */
  title: string;
  actions: readonly MenuAction[];
  /** The position of the pointer. Without it, as after a long press, the menu is a sheet. */
  at?: { x: number; y: number } | undefined;
  testId?: string;
}

/**
 * Shows a menu for an item in a list.
 *
 *     <DataList onMenu={(part, at) => showMenu(container, { title: part.name, actions: actionsOf(part), at })} />
 */
export function showMenu(container: Container, { title, actions, at, testId }: MenuOptions): void {
  if (at) {
    const anchor = { getBoundingClientRect: () => new DOMRect(at.x, at.y) };
    container.set(openMenuProvider, { actions, anchor });
  } else
    void showModal(container, <ActionSheet title={title} actions={actions} testId={testId} />, { size: 's' });
}
