import type { ReactNode } from 'react';
import styles from './facts.module.css';
import { orDash } from './or-dash.tsx';

interface FactsProps {
  /** For two or three figures, which fit side by side on a phone too. */
  short?: boolean;
  children: ReactNode;
  testId?: string;
}

/**
 * Short facts side by side. On a phone each has its own line, with the value at the end. For long texts use a `LabelValueRow`,
 * for amounts that add up `Totals`.
 *
 *     <Facts>
 *       <Fact label={t(received)}>{format.date(repair.receivedAt)}</Fact>
 *       <Fact label={t(balance)}><MoneyText amount={repair.balance} tone="signed" /></Fact>
 *     </Facts>
 */
export function Facts({ children, short = false, testId }: FactsProps) {
  return (
    <div className={styles.frame}>
      <dl className={short ? styles.facts : `${styles.facts} ${styles.list}`} data-testid={testId}>
        {children}
      </dl>
    </div>
  );
}

interface FactProps {
  label: string;
  /** If missing, a dash is shown. */
  children?: ReactNode;
  /** In larger letters, for the most important figure. */
  large?: boolean;
  testId?: string;
}

export function Fact({ label, children, large = false, testId }: FactProps) {
  return (
    <div className={styles.fact} data-testid={testId}>
      <dt className={styles.label}>{label}</dt>
      <dd className={large ? `${styles.value} ${styles.large}` : styles.value}>{orDash(children)}</dd>
    </div>
  );
}
