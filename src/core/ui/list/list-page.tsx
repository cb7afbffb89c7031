import type { ReactElement, ReactNode } from 'react';
import type { ExportTable } from '#core/export/export-table.ts';
import { useListExport } from '#core/export/use-list-export.ts';
import type { ListFilter } from '#core/shop/filtered-list.ts';
import type { ListInUse } from '#core/shop/use-filtered-list.ts';
import { LoadErrorView } from '../feedback/load-error-view.tsx';
import { NoResultsView } from '../feedback/no-results-view.tsx';
import { Skeleton } from '../feedback/skeleton.tsx';
import { StateView, type StateViewProps } from '../feedback/state-view.tsx';
import { UnlessArriving } from '../feedback/unless-arriving.tsx';
import { SearchField } from '../fields/search-field.tsx';
import { useWidth } from '../layout/form-factor.ts';
import type { PageAction } from '../page/page-action.ts';
import { PageFrame, type PageFrameProps } from '../page/page-frame.tsx';
import { useIsPageRead } from '../page/page-read.tsx';
import { PageSpace } from '../page/page-space.tsx';
import { DataList, type DataListProps } from './data-list.tsx';
import { ListToolbar } from './list-toolbar.tsx';
import { RowsFound } from './rows-found.tsx';

type Head = Pick<PageFrameProps, 'title' | 'shortTitle' | 'primary' | 'actions' | 'overflow' | 'extra'>;

type Table<Row> = Pick<
  DataListProps<Row>,
  | 'columns'
  | 'rowHeight'
  | 'card'
  | 'cardAction'
  | 'cardHeading'
  | 'onOpen'
  | 'onMenu'
  | 'selection'
  | 'onSelect'
  | 'detail'
  | 'activeId'
  | 'onShow'
  | 'onRefresh'
>;

interface ListPageProps<Filter, Row> extends Head, Table<Row> {
  /** The beginning of the parts' test ids: `customers` gives `customers-search`, `customers-empty`, … */
  name: string;
  /** From `useFilteredList`. */
  list: ListInUse<Filter, Row>;
  /** Describes the exported file. With it, members with the right to export can save what the list shows. */
  exported?: ExportTable<Row>;

  /** Says what can be searched. Without it there is no search. */
  searchHint?: string;
  /** Offers the camera next to the search. */
  canScan?: boolean;
  /** Receives codes that are entered or scanned anywhere on the page, for instance to open the part with this barcode. */
  onCode?: (code: string) => void;
  /** Chips, a period, select fields. */
  filters?: ReactNode;
  /** For lists whose button to clear the filters does not clear all of them, or that only have a search. */
  onClearFilters?: (() => void) | undefined;

  /** Figures above the list. On a phone they scroll with it. */
  totals?: ReactNode;
  /** Information about the rows, shown above them in every view. */
  notice?: ReactNode;
  /** Shown below the list: a selection bar, or a line of figures. */
  footer?: ReactNode;

  /** Shown if there are no rows even without filters. */
  empty: Pick<StateViewProps, 'icon' | 'title' | 'message'> & {
    action?: PageAction | undefined;
    actionTestId?: string;
  };
  /** The message if loading failed, or an element to show instead. */
  loadFailed: string | ReactElement;
  /** Shows the rows in another way than as a table, such as on a board. */
  children?: ((rows: readonly Row[]) => ReactNode) | undefined;
}

/**
 * The frame of every page with a list. A screen adds what is special about it: columns, filters, row actions.
 *
 *     const list = useFilteredList(customerList);
 *     <ListPage
 *       name="customers"
 *       list={list}
 *       title={t(texts.customers)}
 *       searchHint={t(texts.searchHint)}
 *       filters={<CustomerFilters list={list} />}
 *       columns={customerColumns}
 *       exported={customerExport}
 *       card={(customer) => <CustomerCard customer={customer} />}
 *       onOpen={open}
 *       empty={{ icon: mdiAccountMultipleOutline, title: t(texts.noCustomers) }}
 *       loadFailed={t(texts.loadFailed)}
 *     />
 */
export function ListPage<Filter extends ListFilter, Row extends { id: string }>(
  props: ListPageProps<Filter, Row>,
) {
  return (
    <PageSpace title={props.title}>
      <ListFrame {...props} />
    </PageSpace>
  );
}

/** From this width on, the header has room for more than the title and its buttons. */
const WIDE = 840;

function ListFrame<Filter extends ListFilter, Row extends { id: string }>(props: ListPageProps<Filter, Row>) {
  const { name, list, title, primary, actions = [], overflow, extra, exported, footer } = props;
  const hasRows = list.rows.data !== undefined && list.rows.data.length > 0;
  const exportAction = useListExport(exported, hasRows ? () => list.everyRow(props.columns) : undefined);
  const clearAll = list.hasFilters ? list.clear : undefined;
  const onClearFilters = 'onClearFilters' in props ? props.onClearFilters : clearAll;
  const isWide = useWidth() >= WIDE;
  const isEmpty = list.rows.data?.length === 0 && !list.isFiltered;
  const offersFirst = isEmpty && primary !== undefined && props.empty.action?.onPress === primary.onPress;
  const isRead = useIsPageRead();
  return (
    <PageFrame
      title={title}
      shortTitle={props.shortTitle}
      {...(list.totals && { count: list.totals.count })}
      primary={primary}
      primaryInContent={offersFirst}
      actions={exportAction ? [...actions, exportAction] : actions}
      overflow={overflow}
      extra={isWide && extra}
      footer={footer}
      fill
    >
      <ListToolbar
        search={
          props.searchHint && (
            <SearchField
              label={props.searchHint}
              value={list.filter.search}
              onSearch={(search) => list.change({ search } as Partial<Filter>)}
              onSubmit={props.onCode}
              canScan={props.canScan}
              takesScans={props.onCode !== undefined}
              testId={`${name}-search`}
            />
          )
        }
        filters={isRead && props.filters}
        onClearFilters={onClearFilters}
        actions={!isWide && extra}
      />
      {isRead ? (
        <>
          <RowsFound count={list.isFiltered ? list.totals?.count : undefined} />
          {props.notice}
          <Rows {...props} />
        </>
      ) : (
        <Loading name={name} />
      )}
    </PageFrame>
  );
}

const Loading = ({ name }: { name: string }) => (
  <Skeleton variant="list" count={6} testId={`${name}-loading`} />
);

function Rows<Filter extends ListFilter, Row extends { id: string }>(props: ListPageProps<Filter, Row>) {
  const { name, list, empty, children, loadFailed, totals, ...table } = props;
  const { rows } = list;
  const failed =
    typeof loadFailed === 'string' ? (
      <LoadErrorView title={loadFailed} onRetry={list.retry} testId={`${name}-load-error`} />
    ) : (
      loadFailed
    );
  const nothing = (
    <UnlessArriving>
      <NothingListed name={name} list={list} empty={empty} />
    </UnlessArriving>
  );
  if (children && rows.data && rows.data.length > 0) return children(rows.data);
  return (
    <DataList
      {...table}
      above={!children && totals}
      rows={rows}
      rowId={(row) => row.id}
      filter={list.filter}
      sort={list.sort}
      onSort={list.sortBy}
      onLoadMore={list.loadMore}
      count={list.totals?.count}
      loadAll={list.loadAll}
      whenFailed={failed}
      whenLoading={<Loading name={name} />}
      whenEmpty={nothing}
      testId={`${name}-list`}
    />
  );
}

function NothingListed<Filter extends ListFilter, Row>({
  name,
  list,
  empty,
}: Pick<ListPageProps<Filter, Row>, 'name' | 'list' | 'empty'>) {
  if (list.isFiltered) {
    return (
      <NoResultsView query={list.filter.search} onClearFilters={list.clear} testId={`${name}-no-results`} />
    );
  }
  const { action, actionTestId: testId = `${name}-empty-action`, ...words } = empty;
  return <StateView {...words} {...(action && { action: { ...action, testId } })} testId={`${name}-empty`} />;
}
