import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { todayProvider } from '#core/time/now.ts';
import { expiresSoon } from '../data/quote-actions.ts';
import type { QuoteSummary } from '../data/read/quote-summary.ts';
import { validUntilDay } from '../texts.ts';
import styles from './valid-until.module.css';

interface ValidUntilProps {
  quote: QuoteSummary;
  /** Says what the day is, where no column does. */
  inWords?: boolean;
}

/** The last day of a quote, which stands out while somebody should ask for the answer. */
export function ValidUntil({ quote, inWords = false }: ValidUntilProps) {
  const t = useText();
  const day = useFormats().day(quote.validUntil);
  const isUrgent = expiresSoon(quote, useWatch(todayProvider));
  return (
    <span className={isUrgent ? styles.soon : undefined} data-testid={`quote-${quote.id}-valid`}>
      {inWords ? t(validUntilDay, { day }) : day}
    </span>
  );
}
