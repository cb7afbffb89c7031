/*
 * Lists the counter lines of a quote in a section of their own, leaving each row to QuoteLines,
 * which gets the quote's currency along with them.
 */
import { useText } from '#core/l10n/language.ts';
import { Section } from '#core/ui/layout/section.tsx';
import type { QuoteDetail } from '../../data/read/quote-detail.ts';
import { counterItems } from '../../data/read/quoted-devices.ts';
import { QuoteLines } from './quote-lines.tsx';

/** The lines of a quote that belong to no device. */
export function CounterLines({ quote: { counterLines, currency } }: { quote: QuoteDetail }) {
  const t = useText();
  // Without this check, a quote without such lines would show a bare section title.
  if (counterLines.length === 0) return null;
  return (
    <Section title={t(counterItems)} testId="quote-counter-lines">
      <QuoteLines lines={counterLines} currency={currency} />
    </Section>
  );
}
