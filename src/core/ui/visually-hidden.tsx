import type { ReactNode } from 'react';
import styles from './visually-hidden.module.css';

/** Text for screen readers only, where sighted people see something else. Its container needs a `position`. */
export function VisuallyHidden({ children }: { children: ReactNode }) {
  return <span className={styles.hidden}>{children}</span>;
}
