import type { ReactNode } from 'react';
import { FactLine } from '../figures/fact-line.tsx';
import styles from './list-card.module.css';
import { UserText } from './user-text.tsx';

interface ListCardProps {
  title: ReactNode;
  /** Shown under the title in smaller letters. */
  details?: ReactNode;
  /** A picture or an icon. */
  start?: ReactNode;
  /** An amount, a badge or a menu button. */
  end?: ReactNode;
  testId?: string;
}

/**
 * The usual card of a `DataList` on a phone.
 *
 *     card={(part) => <ListCard title={part.name} details={part.sku} end={<StockBadge part={part} />} />}
 */
export function ListCard({ title, details, start, end, testId }: ListCardProps) {
  return (
    <div className={styles.card} data-testid={testId}>
      {start}
      <div className={styles.words}>
        <div className={styles.title}>{typeof title === 'string' ? <UserText>{title}</UserText> : title}</div>
        {details && (
          <div className={`${styles.details} ${isOneFact(details) ? styles.lines : ''}`}>
            {typeof details === 'string' ? <FactLine>{details}</FactLine> : details}
          </div>
        )}
      </div>
      {end && <div className={styles.end}>{end}</div>}
    </div>
  );
}

function isOneFact(details: ReactNode): boolean {
  return typeof details === 'string' && !details.includes(' · ');
}
