/*
 * Shows the two notes of a quote under one heading, each in a labelled row that is left out when
 * its note is empty.
 */
import { useText } from '#core/l10n/language.ts';
import { notes } from '#core/l10n/words.ts';
import { LabelValueRow } from '#core/ui/figures/label-value-row.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import type { QuoteDetail } from '../../data/read/quote-detail.ts';
import { internalNote, printedNote } from '../../texts.ts';

/** The note that is printed for the customer, and the one for the staff. */
export function NotesSection({ quote }: { quote: QuoteDetail }) {
  const t = useText();
  // An empty string counts as no note, just like null, so the heading appears if at least one row
  // will follow.
  if (!quote.note && !quote.internalNote) return null;
  return (
    <Section title={t(notes)} testId="quote-notes">
      {quote.note && <LabelValueRow label={t(printedNote)} value={quote.note} />}
      {quote.internalNote && <LabelValueRow label={t(internalNote)} value={quote.internalNote} />}
    </Section>
  );
}
