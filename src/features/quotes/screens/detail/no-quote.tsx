/*
 * Fills the page as long as there is no quote to show. NoDataView watches over the provider of
 * this quote id and is given a skeleton, the test id for a failed load and the view for a quote
 * that is missing.
 */
import { mdiFileQuestionOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { quoteDetailProvider } from '../../data/read/quote-detail.ts';
import { quoteNotFound } from '../../data/write/quote-refused.ts';

/** Shown while a quote loads, and when there is none. */
export function NoQuote({ quoteId }: { quoteId: string }) {
  const t = useText();
  return (
    <NoDataView
      of={quoteDetailProvider(quoteId)}
      skeleton={{ variant: 'detail', count: 3 }}
      failed={{ testId: 'quote-load-error' }}
      missing={<StateView icon={mdiFileQuestionOutline} title={t(quoteNotFound)} testId="quote-not-found" />}
    />
  );
}
