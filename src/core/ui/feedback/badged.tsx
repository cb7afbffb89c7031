import { type ReactNode, useId } from 'react';
import { NamedWith } from '../named-with.ts';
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
  const id = useId();
  return (
    <span className={styles.frame}>
      <NamedWith value={count ? id : undefined}>{children}</NamedWith>
      <span id={id} className={styles.count}>
        <CountBadge count={count} most={most} place="line" />
      </span>
    </span>
  );
}
