/*
 * Lists the counter sales of a chosen period, with search, filters, totals and export. One
 * filtered list feeds the rows, the filters and the totals, while the period is also watched here
 * for the export and the columns. A sale can be opened by itself or shown beside the list, for
 * which the screen keeps its id. A scanned or entered code takes a path of its own: first to a
 * sale with that number, then to the look-up page, and otherwise it remains a search.
 */
import { mdiPlus, mdiReceiptTextOutline } from '@mdi/js';
import { useMemo, useState } from 'react';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sales } from '#core/db/tables/sales.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { findByNumber } from '#core/shop/find-by-number.ts';
import { useFilteredList } from '#core/shop/use-filtered-list.ts';
import { viewerProvider } from '#core/shop/viewer.ts';
import { fetchedRightsProvider } from '#core/sync/arriving.ts';
import { nowProvider } from '#core/time/now.ts';
import { refreshPeriod } from '#core/time/period.ts';
import { OnceComplete } from '#core/ui/feedback/unless-arriving.tsx';
import { ListPage } from '#core/ui/list/list-page.tsx';
import { useShortcuts } from '#core/ui/page/use-shortcuts.ts';
import { readScannedCode } from '#features/cases/data/index.ts';
import { lookUpPath } from '#features/cases/index.ts';
import { saleExport } from '../../data/history/sale-export.ts';
import { salesOfDays, salesPeriodProvider } from '../../data/history/sales-of-days.ts';
import { counterPath } from '../../paths.ts';
import { salesHistory, salesNotLoaded } from '../../texts.ts';
import { openSale, SaleBeside } from './sale/open-sale.tsx';
import { SaleCard } from './sale-card.tsx';
import { saleColumns } from './sale-columns.tsx';
import { SaleFilters } from './sale-filters.tsx';
import { SaleTotalsRow } from './sale-totals-row.tsx';
import * as texts from './texts.ts';

/** The counter sales of some days. */
export function SalesHistoryScreen() {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const navigator = useNavigator();
  const list = useFilteredList(salesOfDays);
  // Refreshed against the current time, so the period is computed again whenever the watched time
  // changes.
  const period = refreshPeriod(useWatch(salesPeriodProvider), useWatch(nowProvider));
  const permissions = useWatch(currentPermissionsProvider);
  // Both permissions are needed. The result decides on the margin in the columns and in the totals
  // row alike, so the two cannot disagree.
  const margins = permissions.has('parts.view_buy_price') && permissions.has('reports.financial');
  const ofOneDay = period.from === period.to;
  // Keeps the same columns between renders until one of the two flags changes.
  const columns = useMemo(() => saleColumns({ ofOneDay, margins }), [ofOneDay, margins]);
  const newSale = useNewSale();
  // The id of the sale shown beside the list, undefined if there is none. It also marks the active
  // row.
  const [shown, setShown] = useState<string>();
  const close = () => setShown(undefined);
  // Escape is bound only while a sale is shown beside the list. Otherwise this screen leaves the
  // key alone.
  useShortcuts({ Escape: shown === undefined ? undefined : close });

  /** Opens the sale whose receipt was scanned, also one of another day, or the repair. Any other text stays in the search. */
  async function openByCode(code: string) {
    // Read at the time of the scan. Without a viewer no sale is looked up, and the code is judged
    // by its form alone.
    const viewer = container.read(viewerProvider);
    const saleId = viewer && (await findByNumber(container.read(appDatabaseProvider), sales, viewer, code));
    // The sale is looked up first, so a code that reads as plain text still opens a sale if it is
    // the number of one. Only text that matches no sale stops here, before the search is cleared.
    if (!saleId && readScannedCode(code).kind === 'text') return;
    // From here on the code leads somewhere, so it must not stay behind as a search that narrows
    // the list.
    list.change({ search: '' });
    if (saleId) await openSale(container, saleId);
    else navigator.go(lookUpPath(code, newId()));
  }

  return (
    <ListPage
      name="sales-history"
      list={list}
      title={t(salesHistory)}
      primary={permissions.has('sales.create') ? newSale : undefined}
      searchHint={t(texts.searchHint)}
      canScan
      onCode={openByCode}
      filters={<SaleFilters list={list} />}
      totals={
        list.totals && (
          <OnceComplete compact>
            <SaleTotalsRow totals={list.totals} showsMargin={margins} />
          </OnceComplete>
        )
      }
      columns={columns}
      rowHeight={56}
      exported={saleExport(period, list.filter)}
      card={(sale) => <SaleCard sale={sale} />}
      cardHeading={(sale) => format.date(sale.soldAt)}
      onOpen={({ id }) => openSale(container, id)}
      onShow={({ id }) => setShown(id)}
      activeId={shown}
      detail={({ id }) => <SaleBeside saleId={id} onClose={close} />}
      empty={{ icon: mdiReceiptTextOutline, title: t(texts.noSales) }}
      loadFailed={t(salesNotLoaded)}
    />
  );
}

// Names the providers behind the rights, the rows and the totals. As a function, it touches them
// only when it is called.
SalesHistoryScreen.reads = () => [fetchedRightsProvider, salesOfDays.rows, salesOfDays.totals];

/** Leads to the counter: back, if the page was opened from there. */
function useNewSale() {
  const t = useText();
  const navigator = useNavigator();
  return {
    label: t(texts.newSale),
    icon: mdiPlus,
    onPress: () => (navigator.canPop ? navigator.pop() : navigator.go(counterPath)),
    testId: 'history-new-sale',
  };
}
