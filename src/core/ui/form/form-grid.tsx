import type { ReactNode } from 'react';
import styles from './form-grid.module.css';

/** Fields below each other, or two in a row where the form has two columns. */
export function FormGrid({ children }: { children: ReactNode }) {
  return <div className={styles.grid}>{children}</div>;
}

/** Takes a whole row of a `FormGrid`, as a long text does. */
export function FullWidth({ children }: { children: ReactNode }) {
  return <div className={styles.full}>{children}</div>;
}
