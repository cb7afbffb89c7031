import { quoteStatuses } from '#core/codes/sales.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { todayProvider } from '#core/time/now.ts';
import { Fact, Facts } from '#core/ui/figures/facts.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { shownQuoteStatus } from '../../data/expiry.ts';
import { isQuoteActionAllowed } from '../../data/quote-actions.ts';
import type { QuoteDetail } from '../../data/read/quote-detail.ts';
import { readOnly, total } from './texts.ts';

/**
 * The total, which a phone shows at the top because the amounts are far below, and a note if the quote can no longer
 * be edited.
 */
export function HeaderFooter({ quote }: { quote: QuoteDetail }) {
  const t = useText();
  const phone = useFormFactor() === 'phone';
  const status = shownQuoteStatus(quote, useWatch(todayProvider));
  return (
    <>
      {phone && (
        <Facts short>
          <Fact label={t(total)} large testId="quote-header-total">
            <MoneyText amount={quote.total} currency={quote.currency} />
          </Fact>
        </Facts>
      )}
      {!isQuoteActionAllowed('edit', status) && (
        <Note testId="quote-read-only">{t(readOnly, { status: t(quoteStatuses.labels[status]) })}</Note>
      )}
    </>
  );
}
