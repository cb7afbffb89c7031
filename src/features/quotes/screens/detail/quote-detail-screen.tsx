/*
 * Puts together the page of one quote. The screen watches the quote by its id and shows NoQuote
 * until there is data, then hands the whole quote to an inner component that spreads it over the
 * header, the side column and the sections. The amounts are built once and placed by form factor,
 * and the buttons come from usePageActions as props that are spread into the layout.
 */
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { viewerProvider } from '#core/shop/viewer.ts';
import { DetailLayout } from '#core/ui/detail/detail-layout.tsx';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import { Page } from '#core/ui/page/page.tsx';
import { usePaperScanner } from '#features/cases/index.ts';
import { QuoteAmounts } from '../../components/quote-amounts.tsx';
import { QuoteStatusBadge } from '../../components/quote-status-badge.tsx';
import { type QuoteDetail, quoteDetailProvider } from '../../data/read/quote-detail.ts';
import { quotesPath } from '../../paths.ts';
import { quotes, validUntilDay } from '../../texts.ts';
import { CounterLines } from './counter-lines.tsx';
import { CustomerCard } from './customer-card.tsx';
import { DeviceSection } from './device-section.tsx';
import { HeaderFooter } from './header-footer.tsx';
import { NoQuote } from './no-quote.tsx';
import { NotesSection } from './notes-section.tsx';
import { ReasonsBanner } from './reasons-banner.tsx';
import * as texts from './texts.ts';
import { usePageActions } from './use-page-actions.ts';

/**
 * Splitting the page in two keeps the hooks that need a quote, such as usePageActions, in a
 * component that is mounted only when there is one. Calling them here after the early return would
 * break React's rule that hooks run in the same order on each render.
 */
export function QuoteDetailScreen({ id }: { id: string }) {
  const t = useText();
  const quote = useWatch(quoteDetailProvider(id)).data;
  // This has to stay above the return below, so that the hook runs both with and without a quote.
  usePaperScanner();
  if (quote) return <Quote quote={quote} />;
  return (
    <Page title={t(quotes)}>
      <NoQuote quoteId={id} />
    </Page>
  );
}

// Names the provider that the component watches, for the same id. If the screen starts to watch
// another provider for its data, this list has to follow.
QuoteDetailScreen.reads = ({ id }: { id: string }) => [quoteDetailProvider(id)];

/**
 * Expects a loaded quote and does no loading of its own. Revision 1 gets no badge, so the first
 * one that is marked is revision 2.
 */
function Quote({ quote }: { quote: QuoteDetail }) {
  const t = useText();
  const format = useFormats();
  const navigator = useNavigator();
  // On a phone, the devices come first.
  const phone = useFormFactor() === 'phone';
  // One element serves both places: the side column on larger screens and the end of the page on a
  // phone. The two conditions on phone exclude each other, so it is mounted once.
  const amounts = <StoredAmounts quote={quote} />;
  const { number, revision, issuedAt, createdByName, validUntil } = quote;
  return (
    <DetailLayout
      title={number}
      breadcrumbs={[{ label: t(quotes), onPress: () => navigator.go(quotesPath) }]}
      chips={
        <>
          <QuoteStatusBadge quote={quote} />
          {revision > 1 && (
            <StatusBadge
              tone="pending"
              label={t(texts.revision, { revision })}
              size="s"
              testId="quote-revision"
            />
          )}
        </>
      }
      facts={[
        t(texts.issued, { date: format.dateTime(issuedAt), name: createdByName ?? '—' }),
        t(validUntilDay, { day: format.day(validUntil) }),
      ]}
      headerFooter={<HeaderFooter quote={quote} />}
      {...usePageActions(quote)}
      side={
        <>
          <CustomerCard quote={quote} />
          {!phone && amounts}
        </>
      }
      testId="quote-detail"
    >
      <ReasonsBanner quote={quote} />
      {quote.devices.map((device) => (
        <DeviceSection key={device.id} device={device} currency={quote.currency} />
      ))}
      <CounterLines quote={quote} />
      <NotesSection quote={quote} />
      {phone && amounts}
    </DetailLayout>
  );
}

/**
 * Passes on the amounts as the quote holds them instead of adding up its lines again. The one
 * figure worked out here is the total without tax: a total of 1200 with a tax of 200 gives 1000,
 * and without tax it is left undefined.
 */
function StoredAmounts({ quote }: { quote: QuoteDetail }) {
  const { total, taxTotal } = quote;
  // As long as there is no viewer this is undefined, which counts as not seeing costs, so the
  // quote is not passed as inside.
  const seesCosts = useWatch(viewerProvider)?.seesCosts;
  return (
    <QuoteAmounts
      currency={quote.currency}
      subtotal={quote.subtotal}
      discount={quote.discountAmount}
      withoutTax={taxTotal > 0 ? total - taxTotal : undefined}
      rounding={quote.roundingAdjustment}
      total={total}
      inside={seesCosts ? quote : undefined}
    />
  );
}
