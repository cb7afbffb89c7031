import type { Currency } from '#core/money/currency.ts';
import { MoneyText, type MoneyTone } from './money-text.tsx';
import styles from './totals.module.css';

interface Total {
  label: string;
  /** In centimes. Null if it is not known on this device. */
  amount: number | null;
  tone?: MoneyTone;
  /** Marks the sum of the other amounts. */
  sum?: boolean;
  testId?: string;
}

interface TotalsProps {
  totals: readonly (Total | false | undefined)[];
  currency?: Currency;
  testId?: string;
}

/**
 * Amounts that add up, below what they belong to.
 *
 *     <Totals
 *       totals={[
 *         { label: t(subtotal), amount: quote.subtotal },
 *         quote.discount > 0 && { label: t(discount), amount: -quote.discount },
 *         { label: t(total), amount: quote.total, sum: true },
 *       ]}
 *     />
 */
export function Totals({ totals, currency, testId }: TotalsProps) {
  return (
    <dl className={styles.totals} data-testid={testId}>
      {totals.map(
        (total, index) =>
          total && (
            <div
              // biome-ignore lint/suspicious/noArrayIndexKey: two of them can have the same label
              key={index}
              className={total.sum ? `${styles.total} ${styles.sum}` : styles.total}
              data-testid={total.testId}
            >
              <dt>{total.label}</dt>
              <dd>
                <MoneyText amount={total.amount} currency={currency} tone={total.tone} />
              </dd>
            </div>
          ),
      )}
    </dl>
  );
}
