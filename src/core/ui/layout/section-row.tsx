import { mdiChevronRight } from '@mdi/js';
import { type ReactNode, useId } from 'react';
import { FactLine } from '../figures/fact-line.tsx';
import { Icon } from '../icon.tsx';
import { NamedWith } from '../named-with.ts';
import { ownWords } from '../own-words.tsx';
import { VisuallyHidden } from '../visually-hidden.tsx';
import styles from './section-row.module.css';

interface SectionRowProps {
  label: ReactNode;
  /** Shown under the label in smaller letters. Line breaks are kept. */
  detail?: ReactNode;
  /** Shown before the text: an icon, a picture. */
  start?: ReactNode;
  /** Shown at the end of the row: an amount, a badge, buttons. */
  end?: ReactNode;
  /** Makes the whole row a button. */
  onPress?: (() => unknown) | undefined;
  testId?: string | undefined;
}

/**
 * An item in a `Section`, separated from the next by a line.
 *
 *     <SectionRow
 *       label={t(paymentMethods.labels[payment.method])}
 *       detail={format.dateTime(payment.receivedAt)}
 *       end={<MoneyText amount={payment.amount} />}
 *       onPress={() => navigator.push(`/payments/${payment.id}`)}
 *     />
 */
export function SectionRow({ label, detail, start, end, onPress, testId }: SectionRowProps) {
  const name = useId();
  const content = (
    <>
      <span className={styles.body}>
        <span className={styles.start}>
          {start}
          <span className={styles.words}>
            <span id={name} className={styles.label}>
              {ownWords(label)}
            </span>
            {detail && (
              <span className={styles.detail}>
                {typeof detail === 'string' ? <FactLine>{detail}</FactLine> : detail}
              </span>
            )}
          </span>
        </span>
        {/* Read in one breath, 2 pieces at 500 DA would be 2 500 DA. */}
        {end && detail && <VisuallyHidden>, </VisuallyHidden>}
        {end && (
          <span className={styles.end}>
            <NamedWith value={name}>{end}</NamedWith>
          </span>
        )}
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
