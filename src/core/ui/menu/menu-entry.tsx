/*
 * Gives entries the same look in popup menus and in the action sheet. The caller draws the outer
 * element and puts entryClass on it, then fills it with EntryContent.
 */
import { mdiCheck } from '@mdi/js';
import { Icon } from '../icon.tsx';
import type { MenuAction } from './menu-action.ts';
import styles from './menu-entry.module.css';

export function entryClass({ intent }: MenuAction): string {
  // Only 'danger' adds a class; an entry with another intent, or with none, looks plain.
  return intent === 'danger' ? `${styles.entry} ${styles.danger}` : `${styles.entry}`;
}

/** The content of an entry, in menus and sheets. */
export function EntryContent({ label, icon, checked, tooltip }: MenuAction) {
  return (
    <>
      {icon && <Icon path={icon} />}
      <span className={styles.words}>
        {label}
        {tooltip && <span className={styles.tooltip}>{tooltip}</span>}
      </span>
      {checked && <Icon path={mdiCheck} />}
    </>
  );
}
