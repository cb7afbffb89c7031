import { mdiCheckCircle } from '@mdi/js';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { Currency } from '#core/money/currency.ts';
import { Icon } from '../icon.tsx';
import styles from './money-text.module.css';
import quiet from './quiet.module.css';

/** What an amount means, which decides its colour. `signed` is a balance: above zero the customer owes it. */
export type MoneyTone = 'neutral' | 'signed' | 'debt' | 'credit' | 'paid';

interface MoneyTextProps {
  /** In centimes. */
  amount: number;
  /** The shop's, unless told otherwise. */
  currency?: Currency;
  tone?: MoneyTone;
  testId?: string;
}

/**
 * An amount, in the font of the text around it and with digits that line up in a column. A zero steps back.
 *
 *     <MoneyText amount={customer.balance} tone="signed" />
 */
export function MoneyText({ amount, currency, tone = 'neutral', testId }: MoneyTextProps) {
  const format = useFormats();
  return (
    <span
      className={`${styles.money} ${amount === 0 ? quiet.quiet : styles[colorOf(tone, amount)]}`}
      data-testid={testId}
    >
      {tone === 'paid' && amount !== 0 && <Icon path={mdiCheckCircle} />}
      {format.money(amount, currency)}
    </span>
  );
}

function colorOf(tone: MoneyTone, amount: number): 'neutral' | 'debt' | 'credit' {
  if (tone === 'paid') return 'credit';
  if (tone !== 'signed') return tone;
  return amount > 0 ? 'debt' : 'credit';
}
