import type { ReactNode } from 'react';
import { ownWords } from '../own-words.tsx';
import styles from './label-value-row.module.css';
import { orDash } from './or-dash.tsx';

interface LabelValueRowProps {
  label: string;
  /** If missing, a dash is shown. */
  value?: ReactNode;
  testId?: string;
}

/**
 * A fact on a record's page. The label is next to the value, or above it if the row is narrow.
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
