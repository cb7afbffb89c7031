/*
 * Puts together the page of parts and stock. One list state from `useFilteredList` feeds the rows,
 * the filters and the handler for scanned codes, so a change made by any of them reaches the
 * others. The permission to see buying prices shapes both the columns and the export. Opening a
 * row leads to the path of that part, and a scanned code may lead to a part or to the lookup of
 * the cases feature. `PartsScreen.reads` names the data that the page and its children are built
 * from.
 */
import { mdiPackageVariantClosed } from '@mdi/js';
import { useMemo } from 'react';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { useLanguage, useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { type ListInUse, useFilteredList } from '#core/shop/use-filtered-list.ts';
import { viewerProvider } from '#core/shop/viewer.ts';
import { ListPage } from '#core/ui/list/list-page.tsx';
import { readScannedCode } from '#features/cases/data/index.ts';
import { lookUpPath } from '#features/cases/index.ts';
import { findPartByCode } from '../../data/catalogue/part-detail.ts';
import { partExport } from '../../data/catalogue/part-export.ts';
import { everyPart, type PartListFilter, partList } from '../../data/catalogue/part-list.ts';
import {
  partBrandsProvider,
  partCategoriesProvider,
  partSuppliersProvider,
} from '../../data/catalogue/part-options.ts';
import { stockSummaryProvider } from '../../data/stock/stock-summary.ts';
import { partPath } from '../../paths.ts';
import { partFields, partsAndStock } from '../../texts.ts';
import { usePartMenu } from '../actions/part-actions.ts';
import { useListActions } from './list-actions.ts';
import { PartCard } from './part-card.tsx';
import { partColumns } from './part-columns.tsx';
import { PartFilters } from './part-filters.tsx';
import { StockSummaryLine } from './stock-summary-line.tsx';
import { loadFailed, noParts, noPartsDetail, searchHint } from './texts.ts';

export function PartsScreen() {
  const t = useText();
  const language = useLanguage();
  const navigator = useNavigator();
  const list = useFilteredList(partList);
  // Columns and export take the same flag, so what they do about costs changes together when the
  // permission changes. The summary line does not get it from here: it asks the viewer itself.
  const seesCosts = useWatch(currentPermissionsProvider).has('parts.view_buy_price');
  // The columns remain the same array between renders until the language or the permission
  // changes. Both have to be dependencies, because `partColumns` is given both.
  const columns = useMemo(() => partColumns(language, seesCosts), [language, seesCosts]);
  const exported = useMemo(() => partExport(seesCosts), [seesCosts]);
  const openByCode = useOpenByCode(list);
  const showActions = usePartMenu();
  // `primary` is taken out because it is used twice, as the main action of the page and as the
  // action offered when the list is empty. The other actions are passed on as they are.
  const { primary, ...actions } = useListActions();
  // Clearing the filters goes back to `everyPart` but keeps the search text. `search` has to come
  // after the spread, or the value in `everyPart` would replace it. Without active filters there
  // is no handler at all.
  return (
    <ListPage
      name="parts"
      list={list}
      title={t(partsAndStock)}
      shortTitle={t(partFields.stock)}
      primary={primary}
      {...actions}
      searchHint={t(searchHint)}
      canScan
      onCode={openByCode}
      filters={<PartFilters list={list} />}
      onClearFilters={
        list.hasFilters ? () => list.change({ ...everyPart, search: list.filter.search }) : undefined
      }
      totals={<StockSummaryLine />}
      columns={columns}
      exported={exported}
      card={(part) => <PartCard part={part} />}
      onOpen={({ id }) => void navigator.push(partPath(id))}
      onMenu={showActions}
      empty={{ icon: mdiPackageVariantClosed, title: t(noParts), message: t(noPartsDetail), action: primary }}
      loadFailed={t(loadFailed)}
    />
  );
}

// Besides the rows and totals of the list, this names the providers that the summary line and the
// three filter menus watch. It has to be kept in step with what those children read.
PartsScreen.reads = () => [
  partList.rows,
  partList.totals,
  stockSummaryProvider,
  partCategoriesProvider,
  partSuppliersProvider,
  partBrandsProvider,
];

/** Opens the part or the repair that a scanned code names. Any other text stays in the search. */
function useOpenByCode({ change }: Pick<ListInUse<PartListFilter, unknown>, 'change'>) {
  const container = useContainer();
  const navigator = useNavigator();
  // The viewer and the database are read when a code arrives, not when the page renders, so a
  // handler that was made earlier still uses the current ones.
  return async (code: string) => {
    const viewer = container.read(viewerProvider);
    // Without a viewer no part is looked up, and the code goes on to the check below.
    const part = viewer && (await findPartByCode(container.read(appDatabaseProvider), viewer, code));
    if (part) await navigator.push(partPath(part.id));
    else if (readScannedCode(code).kind !== 'text') {
      // The search is emptied before leaving, so the list is not left filtered by a code that was
      // meant for the lookup.
      change({ search: '' });
      navigator.go(lookUpPath(code, newId()));
    }
  };
}
