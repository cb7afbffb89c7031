import { mdiDotsVertical } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { more } from '#core/l10n/messages.ts';
import type { Column } from './column.ts';
import { RowButton } from './row-button.tsx';

/** The last column of a list whose rows have a menu: `const columns = [name, phone, balance, menuColumn]`. */
export const menuColumn: Column<unknown> = {
  key: 'menu',
  title: more,
  hideTitle: true,
  value: () => <RowMenuButton />,
  width: 56,
};

/** Asks for the menu of its row or card, like a right click. */
function RowMenuButton() {
  const t = useText();
  return (
    <RowButton label={t(more)} icon={mdiDotsVertical} onPress={askForMenu} testId="tvx-data-list.menu" />
  );
}

function askForMenu(button: HTMLElement): void {
  const { left, bottom } = button.getBoundingClientRect();
  const at = { clientX: left, clientY: bottom };
  button.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true, ...at }));
}
