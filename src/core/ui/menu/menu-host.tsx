import { Menu } from '@base-ui/react/menu';
import { useBack } from '#core/navigation/navigator.ts';
import { state, useContainer, useWatch } from '#core/providers/index.ts';
import type { MenuAction } from './menu-action.ts';
import { MenuPopup } from './menu-popup.tsx';

interface OpenMenu {
  readonly actions: readonly MenuAction[];
  readonly at: { readonly x: number; readonly y: number };
}

export const openMenuProvider = state<OpenMenu | undefined>('openMenu', () => undefined);

/** Draws the menu that `showMenu` opens at the pointer. */
export function MenuHost() {
  const container = useContainer();
  const menu = useWatch(openMenuProvider);
  const close = () => container.set(openMenuProvider, undefined);
  useBack(menu && close);
  if (!menu) return null;
  const { x, y } = menu.at;
  return (
    <Menu.Root open onOpenChange={close}>
      <MenuPopup
        actions={menu.actions}
        anchor={{ getBoundingClientRect: () => new DOMRect(x, y) }}
        align="start"
      />
    </Menu.Root>
  );
}
