import type { ReactNode } from 'react';
import { ownWords } from '../own-words.tsx';
import styles from './label-value-row.module.css';
import { orDash } from './or-dash.tsx';

interface LabelValueRowProps {
  label: string;
  /** A dash stands for what is not known. */
  value?: ReactNode;
  testId?: string;
}

/**
 * A fact of a detail page: its label beside it, or above it where the row is narrow.
 *
 *     <LabelValueRow label={t(texts.imei)} value={isolate(device.imei)} />
 */
export function LabelValueRow({ label, value, testId }: LabelValueRowProps) {
  return (
    <div className={styles.frame} data-testid={testId}>
      <div className={styles.row}>
        <span className={styles.label}>{label}</span>
        <div className={styles.value}>{orDash(ownWords(value))}</div>
      </div>
    </div>
  );
}
