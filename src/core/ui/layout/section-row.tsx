import { mdiChevronRight } from '@mdi/js';
import type { ReactNode } from 'react';
import { FactLine } from '../figures/fact-line.tsx';
import { Icon } from '../icon.tsx';
import { ownWords } from '../own-words.tsx';
import styles from './section-row.module.css';

interface SectionRowProps {
  label: ReactNode;
  /** Under the label, in smaller letters. Line breaks are kept. */
  detail?: ReactNode;
  /** Before the words: an icon, a picture. */
  start?: ReactNode;
  /** What the row shows or offers at its end: an amount, a badge, buttons. */
  end?: ReactNode;
  /** Makes the whole row lead somewhere. */
  onPress?: (() => unknown) | undefined;
  testId?: string | undefined;
}

/**
 * One of several things in a `Section`, with a line between them.
 *
 *     <SectionRow
 *       label={t(paymentMethods.labels[payment.method])}
 *       detail={format.dateTime(payment.receivedAt)}
 *       end={<MoneyText amount={payment.amount} />}
 *       onPress={() => navigator.push(`/payments/${payment.id}`)}
 *     />
 */
export function SectionRow({ label, detail, start, end, onPress, testId }: SectionRowProps) {
  const content = (
    <>
      {start}
      <span className={styles.body}>
        <span className={styles.words}>
          {ownWords(label)}
          {detail && (
            <span className={styles.detail}>
              {typeof detail === 'string' ? <FactLine>{detail}</FactLine> : detail}
            </span>
          )}
        </span>
        {end && <span className={styles.end}>{end}</span>}
      </span>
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
    <button type="button" className={styles.row} onClick={() => onPress()} data-testid={testId}>
      {content}
    </button>
  );
}
