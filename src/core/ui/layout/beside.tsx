import type { ReactNode } from 'react';
import styles from './beside.module.css';

interface BesideProps {
  /** One or two parts of the page. */
  children: ReactNode;
  /** What belongs beside them. On a narrow page it is below. */
  side: ReactNode;
  /** What comes after both on a narrow page, and below the first part on a wide one. */
  after?: ReactNode;
  /** Both columns have the same width. */
  halves?: boolean;
  /** The side stays in sight while the rest scrolls. */
  inSight?: boolean;
}

/**
 * Two columns where there is room, else one.
 *
 *     <Beside side={<QuoteAmounts … />} inSight><Section … /></Beside>
 */
export function Beside({ children, side, after, halves, inSight }: BesideProps) {
  return (
    <div className={halves ? `${styles.layout} ${styles.halves}` : styles.layout}>
      {children}
      {/* Before the side, as the Tab key goes from the first part to what is below it. */}
      {after && <div className={styles.after}>{after}</div>}
      <div className={inSight ? `${styles.side} ${styles.inSight}` : styles.side}>{side}</div>
    </div>
  );
}
