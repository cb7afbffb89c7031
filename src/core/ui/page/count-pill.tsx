/*
 * Renders a number in a styled span, zero included.
 */
import styles from './count-pill.module.css';

export function CountPill({ count }: { count: number }) {
  return (
    <span className={styles.pill} data-testid="tvx_page.count">
      {count}
    </span>
  );
}
