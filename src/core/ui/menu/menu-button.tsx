import { mdiDotsVertical } from '@mdi/js';
import { type ReactNode, useEffect, useId } from 'react';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Tooltip } from '../feedback/tooltip.tsx';
import { Icon } from '../icon.tsx';
import type { MenuAction } from './menu-action.ts';
import styles from './menu-button.module.css';
import { openMenuProvider } from './open-menu.ts';

interface MenuButtonProps {
  /** The name of the button, also shown as its tooltip. */
  label: string;
  icon?: string;
  /** Shown in place of the icon. */
  children?: ReactNode;
  actions: readonly MenuAction[];
  disabled?: boolean;
  testId?: string;
}

/**
 * An icon button that opens a menu.
 *
 *     <MenuButton label={t(more)} actions={[{ label: t(print), icon: mdiPrinter, onPress: print }]} />
 */
export function MenuButton({
  label,
  icon = mdiDotsVertical,
  children,
  actions,
  disabled,
  testId,
}: MenuButtonProps) {
  const id = useId();
  const container = useContainer();
  const isOpen = useWatch(openMenuProvider)?.id === id;
  // A menu does not outlive its button, such as that of a page which is still being read.
  useEffect(
    () => () => {
      if (container.read(openMenuProvider)?.id === id) container.set(openMenuProvider, undefined);
    },
    [container, id],
  );
  return (
    <Tooltip text={label}>
      <button
        type="button"
        className={styles.trigger}
        disabled={disabled}
        onClick={({ currentTarget: anchor }) => container.set(openMenuProvider, { id, actions, anchor })}
        aria-label={label}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        data-testid={testId}
      >
        {children ?? <Icon path={icon} />}
      </button>
    </Tooltip>
  );
}
