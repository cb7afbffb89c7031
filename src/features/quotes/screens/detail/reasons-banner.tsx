/*
 * Gathers the reasons stored on a quote into one neutral banner, or renders nothing if there are
 * none.
 */
import { inOwnDirection } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { labelled } from '#core/l10n/messages.ts';
import { reason } from '#core/l10n/words.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import type { QuoteDetail } from '../../data/read/quote-detail.ts';
import * as texts from './texts.ts';

/** Why the customer refused the quote, or why the shop cancelled it. */
export function ReasonsBanner({ quote: { refusalReason, cancelReason } }: { quote: QuoteDetail }) {
  const t = useText();
  // A reason that is null or empty leaves a falsy entry, which the filter removes. If both are
  // present, the refusal comes first and each has its own line.
  const reasons = [
    refusalReason && t(texts.refusalReason, { reason: inOwnDirection(refusalReason) }),
    cancelReason && t(labelled, { label: t(reason), value: inOwnDirection(cancelReason) }),
  ].filter(Boolean);
  if (reasons.length === 0) return null;
  return <Banner tone="neutral" message={reasons.join('\n')} testId="quote-reasons" />;
}
