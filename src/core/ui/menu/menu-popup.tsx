/*
 * Draws the popup part of a menu from a list of actions. It keeps no state and does not decide
 * when it is open: that is up to the Menu.Root that must surround it. Each action becomes an item,
 * with a separator before it if it is set apart.
 */
import { Menu } from '@base-ui/react/menu';
import { type ComponentProps, Fragment } from 'react';
import type { MenuAction } from './menu-action.ts';
import { EntryContent, entryClass } from './menu-entry.tsx';
import styles from './menu-popup.module.css';

interface MenuPopupProps extends Pick<ComponentProps<typeof Menu.Positioner>, 'anchor' | 'align'> {
  actions: readonly MenuAction[];
}

/**
 * The rest of the props is just anchor and align, as the type picks no others, so spreading them
 * last leaves sideOffset and className as they are.
 */
export function MenuPopup({ actions, ...position }: MenuPopupProps) {
  return (
    <Menu.Portal>
      <Menu.Positioner sideOffset={4} className={styles.positioner} {...position}>
        <Menu.Popup className={styles.popup}>
          {actions.map((action) => (
            <Fragment key={action.testId ?? action.label}>
              {action.apart && <Menu.Separator className={styles.separator} />}
              <MenuEntry {...action} />
            </Fragment>
          ))}
        </Menu.Popup>
      </Menu.Positioner>
    </Menu.Portal>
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
  // Test for undefined, not for a falsy value: an entry that is off has checked false and must
  // remain a checkbox item.
  return checked === undefined ? (
    <Menu.Item {...entry} />
  ) : (
    <Menu.CheckboxItem {...entry} checked={checked} closeOnClick />
  );
}
