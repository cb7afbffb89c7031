/*
 * Puts the page of quotes together around one filtered list, which feeds the filters, the totals
 * and the rows. Filters and scanned codes go back into it through `change`. A row opens its quote,
 * and its menu offers the commands that `useQuoteCommands` gives for that quote. The action for a
 * new quote serves both as the main button and in the empty state, so the two cannot differ.
 */
import { mdiInvoiceTextOutline, mdiPlus } from '@mdi/js';
import { useMemo } from 'react';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useFilteredList } from '#core/shop/use-filtered-list.ts';
import { fetchedRightsProvider } from '#core/sync/arriving.ts';
import { todayProvider } from '#core/time/now.ts';
import { OnceComplete } from '#core/ui/feedback/unless-arriving.tsx';
import { ListPage } from '#core/ui/list/list-page.tsx';
import { showMenu } from '#core/ui/menu/show-menu.tsx';
import { quoteExport } from '../../data/list/quote-export.ts';
import { quoteCreatorsProvider, quoteList } from '../../data/list/quote-list.ts';
import { quotesEnabledSetting } from '../../data/quote-settings.ts';
import { newQuotePath, quotePath } from '../../paths.ts';
import { newQuote as newQuoteLabel, quotes } from '../../texts.ts';
import { useQuoteCommands } from '../actions/quote-commands.ts';
import { QuoteCard } from './quote-card.tsx';
import { quoteColumns } from './quote-columns.tsx';
import { QuoteFilters } from './quote-filters.tsx';
import { QuoteTotalsRow } from './quote-totals-row.tsx';
import * as texts from './texts.ts';

/** The list of quotes, newest first. */
export function QuotesScreen() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const list = useFilteredList(quoteList);
  const offer = useQuoteCommands();
  const newQuote = useNewQuote();
  const today = useWatch(todayProvider);
  // The columns depend on the day. They are built anew when it changes, and keep their identity
  // through other renders.
  const columns = useMemo(() => quoteColumns(today), [today]);
  // A scanned code becomes the search text. The totals are left out while they are missing and
  // when they count 0 quotes, so no row of zeros appears.
  return (
    <ListPage
      name="quotes"
      list={list}
      title={t(quotes)}
      primary={newQuote}
      searchHint={t(texts.searchHint)}
      canScan
      onCode={(search) => list.change({ search })}
      filters={<QuoteFilters list={list} />}
      totals={
        list.totals &&
        list.totals.count > 0 && (
          <OnceComplete compact>
            <QuoteTotalsRow totals={list.totals} />
          </OnceComplete>
        )
      }
      columns={columns}
      exported={quoteExport(today)}
      card={(quote) => <QuoteCard quote={quote} />}
      onOpen={({ id }) => navigator.push(quotePath(id))}
      onMenu={(quote, at) =>
        showMenu(container, {
          title: quote.number,
          at,
          actions: offer(quote, {
            open: 'quote-row-open',
            print: 'quote-row-print',
            duplicate: 'quote-row-duplicate',
          }),
          testId: 'quote-row-sheet',
        })
      }
      empty={{
        icon: mdiInvoiceTextOutline,
        title: t(texts.noQuotes),
        message: t(texts.whatQuotesAreFor),
        action: newQuote,
      }}
      loadFailed={t(texts.loadFailed)}
    />
  );
}

// The providers that the screen draws on, including the creators, which `QuoteFilters` watches and
// not the screen itself. As a function, it looks them up when called and not while the modules
// load.
QuotesScreen.reads = () => [fetchedRightsProvider, quoteList.rows, quoteList.totals, quoteCreatorsProvider];

/**
 * The action that starts a new quote, or undefined if quotes are switched off or the member lacks
 * `quotes.manage`. The hooks all run before the early return, since React needs them in the same
 * order on each render.
 */
function useNewQuote() {
  const t = useText();
  const navigator = useNavigator();
  const isEnabled = useWatch(quotesEnabledSetting);
  const mayManage = useWatch(currentPermissionsProvider).has('quotes.manage');
  if (!isEnabled || !mayManage) return undefined;
  return {
    label: t(newQuoteLabel),
    icon: mdiPlus,
    onPress: () => navigator.push(newQuotePath),
    testId: 'quotes-new',
  };
}
