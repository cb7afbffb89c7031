/*
 * Draws the menu that openMenuProvider holds, which MenuButton and showMenu put there. The
 * provider is the only place that says whether a menu is open: closing sets it to undefined, and
 * MenuHost then unmounts Opened. The popup's own closing, the Tab key and useBack all end in that
 * same close function.
 */
import { Menu } from '@base-ui/react/menu';
import { Fragment, useState } from 'react';
import { useBack } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useHastyTap } from '../modal/hasty-tap.ts';
import { openModalsProvider } from '../modal/open-modals.ts';
import type { MenuAction } from './menu-action.ts';
import { EntryContent, entryClass } from './menu-entry.tsx';
import styles from './menu-host.module.css';
import { type OpenMenu, openMenuProvider } from './open-menu.ts';

/** Draws the open menu, below its button or at the pointer. */
export function MenuHost() {
  const menu = useWatch(openMenuProvider);
  return menu && <Opened {...menu} />;
}

function Opened({ actions, anchor, id }: OpenMenu) {
  const container = useContainer();
  // The number of open modals at the first render, which later renders do not change. If it was 1
  // and an entry opens a confirmation, the count becomes 2, and 2 > 1 keeps the focus from going
  // back to the button.
  const [dialogs] = useState(() => container.read(openModalsProvider).length);
  /** A dialog that was opened from the menu has the focus, which must not return to the menu's button. */
  const hasOpenedDialog = () => container.read(openModalsProvider).length > dialogs;
  const isHastyTap = useHastyTap();
  const close = () => container.set(openMenuProvider, undefined);
  useBack(close);
  // The open prop stays true, so the menu goes away only when close clears the provider. A true
  // from isHastyTap skips close: a press outside 200 ms after opening is ignored, one after 700 ms
  // closes the menu.
  return (
    <Menu.Root open onOpenChange={(_open, closing) => isHastyTap(closing) || close()}>
      <Menu.Portal>
        <Menu.Positioner
          anchor={anchor}
          align={id ? 'end' : 'start'}
          sideOffset={4}
          className={styles.positioner}
        >
          <Menu.Popup
            className={styles.popup}
            finalFocus={() => !hasOpenedDialog()}
            onKeyDown={({ key }) => key === 'Tab' && close()}
          >
            {actions.map((action) => (
              <Fragment key={action.testId ?? action.label}>
                {action.apart && <Menu.Separator className={styles.separator} />}
                <MenuEntry {...action} />
              </Fragment>
            ))}
          </Menu.Popup>
        </Menu.Positioner>
      </Menu.Portal>
    </Menu.Root>
  );
}

function MenuEntry(action: MenuAction) {
  const { label, onPress, checked, testId } = action;
  const entry = {
    label,
    className: entryClass(action),
    disabled: !onPress,
    onClick: () => void onPress?.(),
    'data-testid': testId,
    children: <EntryContent {...action} />,
  };
  // An entry with checked false is still a checkbox item, shown as off; only undefined makes a
  // plain item. Checkbox items stay open on a click by default, hence closeOnClick.
  return checked === undefined ? (
    <Menu.Item {...entry} />
  ) : (
    <Menu.CheckboxItem {...entry} checked={checked} closeOnClick />
  );
}
