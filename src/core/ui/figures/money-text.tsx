import { mdiCheckCircle } from '@mdi/js';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { Currency } from '#core/money/currency.ts';
import { Icon } from '../icon.tsx';
import styles from './money-text.module.css';
import quiet from './quiet.module.css';

/**
 * The meaning of an amount, which decides its colour. `signed` is for balances, where a positive amount is owed by the
 * customer.
 */
export type MoneyTone = 'neutral' | 'signed' | 'debt' | 'credit' | 'paid';

interface MoneyTextProps {
  /** In centimes. Null if it is not known on this device, which shows as a dash. */
  amount: number | null;
  /** The shop's currency by default. */
  currency?: Currency;
  tone?: MoneyTone;
  testId?: string;
}

/**
 * An amount in the surrounding font, with digits that align in columns. A zero is shown in a weaker colour.
 *
 *     <MoneyText amount={customer.balance} tone="signed" />
 */
export function MoneyText({ amount, currency, tone = 'neutral', testId }: MoneyTextProps) {
  const format = useFormats();
  return (
    <span
      className={`${styles.money} ${amount ? styles[colorOf(tone, amount)] : quiet.quiet}`}
      data-testid={testId}
    >
      {tone === 'paid' && Boolean(amount) && <Icon path={mdiCheckCircle} />}
      {format.money(amount, currency)}
    </span>
  );
}

function colorOf(tone: MoneyTone, amount: number): 'neutral' | 'debt' | 'credit' {
  if (tone === 'paid') return 'credit';
  if (tone !== 'signed') return tone;
  return amount > 0 ? 'debt' : 'credit';
}
