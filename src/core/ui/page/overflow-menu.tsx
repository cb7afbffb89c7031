import { Menu } from '@base-ui/react/menu';
import { mdiDotsVertical } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { more } from '#core/l10n/messages.ts';
import { Icon } from '../icon.tsx';
import styles from './overflow-menu.module.css';
import type { PageAction } from './page-action.ts';

/** The actions that have no place of their own, behind three dots. */
export function OverflowMenu({ actions }: { actions: readonly PageAction[] }) {
  const t = useText();
  return (
    <Menu.Root modal={false}>
      <Menu.Trigger className={styles.trigger} aria-label={t(more)} data-testid="tvx_page.overflow">
        <Icon path={mdiDotsVertical} size={24} />
      </Menu.Trigger>
      <Menu.Portal>
        <Menu.Positioner align="end" sideOffset={4} className={styles.positioner}>
          <Menu.Popup className={styles.popup}>
            {actions.map(({ label, icon, onPress, intent, tooltip, testId }) => (
              <Menu.Item
                key={label}
                className={intent === 'danger' ? `${styles.item} ${styles.danger}` : styles.item}
                disabled={!onPress}
                onClick={() => onPress?.()}
                title={tooltip}
                data-testid={testId}
              >
                {icon && <Icon path={icon} />}
                {label}
              </Menu.Item>
            ))}
          </Menu.Popup>
        </Menu.Positioner>
      </Menu.Portal>
    </Menu.Root>
  );
}
