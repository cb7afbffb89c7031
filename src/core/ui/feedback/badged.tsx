import type { ReactNode } from 'react';
import styles from './badged.module.css';
import { CountBadge } from './count-badge.tsx';

interface BadgedProps {
  count: number | undefined;
  /** For higher counts the badge shows this one and a plus: `99+`. */
  most?: number;
  children: ReactNode;
}

/** An icon button with a count in its corner. */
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
