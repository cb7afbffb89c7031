/*
 * Renders the steps that lead to a record as buttons in a navigation landmark. A chevron follows
 * every step, the last one included, because the record's title comes after it.
 */
import { mdiChevronRight } from '@mdi/js';
import { Icon } from '../icon.tsx';
import styles from './breadcrumbs.module.css';

export interface Breadcrumb {
  /**
   * Also the React key, so labels within one path must differ.
   */
  label: string;
  /**
   * Called without the click event, and its result is ignored.
   */
  onPress: () => unknown;
  testId?: string;
}

/** The path to a record. The record's own title follows it. */
export function Breadcrumbs({ way }: { way: readonly Breadcrumb[] }) {
  return (
    <nav className={styles.breadcrumbs} data-testid="tvx_detail.breadcrumbs">
      {way.map(({ label, onPress, testId }) => (
        <span key={label} className={styles.step}>
          <button type="button" className={styles.link} onClick={() => onPress()} data-testid={testId}>
            {label}
          </button>
          <Icon path={mdiChevronRight} size={16} />
        </span>
      ))}
    </nav>
  );
}
