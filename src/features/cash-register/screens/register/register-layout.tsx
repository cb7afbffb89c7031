import type { ReactNode } from 'react';
import { PastSessions } from './past-sessions.tsx';
import styles from './register-layout.module.css';

interface RegisterLayoutProps {
  /** The totals of the open session, or the form that opens one. */
  first: ReactNode;
  /** The expenses paid out of the drawer. */
  spent?: ReactNode;
  /** The form that closes the session. */
  last?: ReactNode;
}

/** Arranges the cards of the register in one column or, on wide screens, in two. */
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
