import type { ReactNode } from 'react';
import styles from './facts.module.css';
import { orDash } from './or-dash.tsx';

interface FactsProps {
  /** For two or three figures, which have room beside each other on a phone too. */
  short?: boolean;
  children: ReactNode;
  testId?: string;
}

/**
 * Short facts beside each other; on a phone below each other, with what is known of each at the line's end.
 *
 *     <Facts>
 *       <Fact label={t(received)}>{format.date(repair.receivedAt)}</Fact>
 *       <Fact label={t(balance)}><MoneyText amount={repair.balance} tone="signed" /></Fact>
 *     </Facts>
 *
 * What somebody wrote, which may be long, is a `LabelValueRow`; amounts that add up are `Totals`.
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
  /** A dash stands for what is not known. */
  children?: ReactNode;
  /** In larger letters, for a figure that is looked for. */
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
