import type { ReactNode } from 'react';
import styles from './quiet.module.css';

/** What a fact or a cell shows: a dash stands for what is not known. */
export function orDash(value: ReactNode): ReactNode {
  const isUnknown = value === undefined || value === null || value === false || value === '';
  return isUnknown ? <span className={styles.quiet}>—</span> : value;
}
