import type { ReactNode } from 'react';
import { Beside } from '#core/ui/layout/beside.tsx';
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
    <Beside
      side={
        <>
          {spent}
          <div className={styles.past}>
            <PastSessions />
          </div>
        </>
      }
      after={last}
    >
      {first}
    </Beside>
  );
}
