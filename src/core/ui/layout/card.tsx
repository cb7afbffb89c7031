import type { ReactNode } from 'react';
import styles from './card.module.css';

/** A frame around things that belong together. If they need a title, use a `Section`. */
export function Card({ children, testId }: { children: ReactNode; testId?: string | undefined }) {
  return (
    <div className={styles.card} data-testid={testId}>
      {children}
    </div>
  );
}
