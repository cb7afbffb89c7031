import type { ReactNode } from 'react';
import styles from './form-grid.module.css';

/** Fields below each other, or two in a row if the form has two columns. */
export function FormGrid({ children }: { children: ReactNode }) {
  return <div className={styles.grid}>{children}</div>;
}

/** A field with the full width of a `FormGrid`, such as a long text. */
export function FullWidth({ children }: { children: ReactNode }) {
  return <div className={styles.full}>{children}</div>;
}
