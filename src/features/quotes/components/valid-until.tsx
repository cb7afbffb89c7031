import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { todayProvider } from '#core/time/now.ts';
import { expiresSoon } from '../data/expiry.ts';
import type { QuoteSummary } from '../data/read/quote-summary.ts';
import { validUntilDay } from '../texts.ts';
import styles from './valid-until.module.css';

interface ValidUntilProps {
  quote: QuoteSummary;
  /** Writes “valid until” before the day, where no column heading says so. */
  inWords?: boolean;
}

/** The last day of a quote. It stands out if the customer should be asked for their answer soon. */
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
