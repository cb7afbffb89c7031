import type { ReactNode } from 'react';
import { PastSessions } from './past-sessions.tsx';
import styles from './register-layout.module.css';

interface RegisterLayoutProps {
  /** What the register comes to, or else how it is opened. */
  first: ReactNode;
  /** What was paid out of it. */
  spent?: ReactNode;
  /** How it is closed. */
  last?: ReactNode;
}

/** The cards of the register: below each other, or with what happened beside what there is to do. */
export function RegisterLayout({ first, spent, last }: RegisterLayoutProps) {
  return (
    <div className={styles.layout}>
      {first}
      <div className={styles.side}>
        {spent}
        <div className={styles.past}>
          <PastSessions />
        </div>
      </div>
      {last}
    </div>
  );
}
