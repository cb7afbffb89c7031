/*
 * Shows the status of a quote as a coloured badge. The status is worked out from the quote and
 * today's date, which is watched, so the badge can change when the day does.
 */
import { type QuoteStatus, quoteStatuses } from '#core/codes/sales.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { todayProvider } from '#core/time/now.ts';
import { StatusBadge, type StatusTone } from '#core/ui/feedback/status-badge.tsx';
import { shownQuoteStatus } from '../data/expiry.ts';
import type { QuoteSummary } from '../data/read/quote-summary.ts';

/**
 * Draft, expired and cancelled share a tone. The label tells them apart, and a cancelled quote is
 * also struck through.
 */
const tones: Readonly<Record<QuoteStatus, StatusTone>> = {
  draft: 'pending',
  sent: 'inspected',
  accepted: 'accepted',
  refused: 'refused',
  expired: 'pending',
  converted: 'completed',
  cancelled: 'pending',
};

/** The status that a quote has today. */
export function QuoteStatusBadge({ quote }: { quote: QuoteSummary }) {
  const t = useText();
  const status = shownQuoteStatus(quote, useWatch(todayProvider));
  return (
    <StatusBadge
      tone={tones[status]}
      label={t(quoteStatuses.labels[status])}
      size="s"
      strikeThrough={status === 'cancelled'}
      testId={`quote-status-${status}`}
    />
  );
}
