import type { ReactNode } from 'react';
import styles from './badged.module.css';
import { CountBadge } from './count-badge.tsx';

interface BadgedProps {
  count: number | undefined;
  /** Above it the badge says that there are more: `99+`. */
  most?: number;
  children: ReactNode;
}

/** An icon button with a count on its corner. */
export function Badged({ count, most, children }: BadgedProps) {
  return (
    <span className={styles.frame}>
      {children}
      <span className={styles.count}>
        <CountBadge count={count} most={most} place="line" />
      </span>
    </span>
  );
}
