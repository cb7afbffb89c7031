import type { ReactNode } from 'react';
import styles from './quiet.module.css';

/** The value of a fact or cell, or a dash if it is missing. */
export function orDash(value: ReactNode): ReactNode {
  const isUnknown = value === undefined || value === null || value === false || value === '';
  return isUnknown ? <span className={styles.quiet}>—</span> : value;
}
