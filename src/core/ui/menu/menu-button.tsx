import { Menu } from '@base-ui/react/menu';
import { mdiDotsVertical } from '@mdi/js';
import { useState } from 'react';
import { useBack } from '#core/navigation/navigator.ts';
import { Tooltip } from '../feedback/tooltip.tsx';
import { Icon } from '../icon.tsx';
import type { MenuAction } from './menu-action.ts';
import styles from './menu-button.module.css';
import { MenuPopup } from './menu-popup.tsx';

interface MenuButtonProps {
  /** What the button is called; its tooltip too. */
  label: string;
  icon?: string;
  actions: readonly MenuAction[];
  disabled?: boolean;
  testId?: string;
}

/**
 * An icon that opens a menu.
 *
 *     <MenuButton label={t(more)} actions={[{ label: t(print), icon: mdiPrinter, onPress: print }]} />
 */
export function MenuButton({ label, icon = mdiDotsVertical, actions, disabled, testId }: MenuButtonProps) {
  const [open, setOpen] = useState(false);
  useBack(open ? () => setOpen(false) : undefined);
  return (
    <Menu.Root open={open} onOpenChange={setOpen} disabled={disabled}>
      <Tooltip text={label}>
        <Menu.Trigger className={styles.trigger} aria-label={label} data-testid={testId}>
          <Icon path={icon} />
        </Menu.Trigger>
      </Tooltip>
      <MenuPopup actions={actions} align="end" />
    </Menu.Root>
  );
}
