/*
 * Condenses a quote into one card: number and status as the title, then date, customer and devices
 * on one line, the validity below and the total at the end. It only displays the summary it is
 * given.
 */
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { FactLine } from '#core/ui/figures/fact-line.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { ListCard } from '#core/ui/list/list-card.tsx';
import { QuoteNumber } from '../../components/quote-number.tsx';
import { QuoteStatusBadge } from '../../components/quote-status-badge.tsx';
import { ValidUntil } from '../../components/valid-until.tsx';
import type { QuoteSummary } from '../../data/read/quote-summary.ts';
import { quotedDevices } from '../../data/read/quoted-devices.ts';
import { noCustomer, walkIn } from '../../texts.ts';

/** One quote in the list on a phone. */
export function QuoteCard({ quote }: { quote: QuoteSummary }) {
  const t = useText();
  const format = useFormats();
  // A stored name is shown as it is. Without one, `customerId` decides: an id gives the
  // `noCustomer` text, no id gives `walkIn`. The total is shown in the quote's own currency, not
  // the shop's.
  const { customerName, customerId, issuedAt, total, currency } = quote;
  return (
    <ListCard
      title={
        <Row>
          <QuoteNumber quote={quote} />
          <QuoteStatusBadge quote={quote} />
        </Row>
      }
      details={
        <>
          <FactLine>
            {joinFacts([
              format.date(issuedAt),
              customerName ?? t(customerId ? noCustomer : walkIn),
              quotedDevices(quote, t),
            ])}
          </FactLine>
          <ValidUntil quote={quote} inWords />
        </>
      }
      end={<MoneyText amount={total} currency={currency} />}
    />
  );
}
