import { mdiChevronRight } from '@mdi/js';
import type { ReactNode } from 'react';
import { Icon } from '#core/ui/icon.tsx';
import styles from './profile-row.module.css';

interface ProfileRowProps {
  label: string;
  /** Line breaks are kept. */
  detail?: ReactNode;
  /** What the row shows or offers at its end. */
  end?: ReactNode;
  /** Makes the whole row lead somewhere. */
  onPress?: () => unknown;
  testId?: string;
}

/** One thing that is set, with how it is set. */
export function ProfileRow({ label, detail, end, onPress, testId }: ProfileRowProps) {
  const content = (
    <>
      <span className={styles.words}>
        {label}
        {detail && <span className={styles.detail}>{detail}</span>}
      </span>
      {end}
      {onPress && <Icon path={mdiChevronRight} />}
    </>
  );
  if (!onPress) {
    return (
      <div className={styles.row} data-testid={testId}>
        {content}
      </div>
    );
  }
  return (
    <button type="button" className={styles.row} onClick={onPress} data-testid={testId}>
      {content}
    </button>
  );
}
