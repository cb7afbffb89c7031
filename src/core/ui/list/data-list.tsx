import { mdiInboxOutline } from '@mdi/js';
import { type ReactNode, type RefObject, useMemo, useRef, useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { nothingToShow } from '#core/l10n/messages.ts';
import type { Live } from '#core/providers/index.ts';
import { LoadErrorView } from '../feedback/load-error-view.tsx';
import { Skeleton } from '../feedback/skeleton.tsx';
import { StateView } from '../feedback/state-view.tsx';
import { formFactorOf, useIsLow } from '../layout/form-factor.ts';
import { textScale } from '../layout/text-size.ts';
import { useMeasuredWidth } from '../layout/use-measured-width.ts';
import { CardView } from './card-view.tsx';
import type { CellWidths } from './cell-widths.ts';
import { type Column, columnsFor } from './column.ts';
import styles from './data-list.module.css';
import { PullToRefresh } from './pull-to-refresh.tsx';
import { Rest } from './rest.tsx';
import { toggleAll, toggleRow } from './selection.ts';
import { nextSort, type Sort, sortRows } from './sort-rows.ts';
import { TableView } from './table-view.tsx';
import type { ShownRows } from './use-portion.ts';
import type { Point } from './use-row-list.ts';

/** Properties that the table and the cards share. */
export interface ListViewProps<Row> {
  rows: readonly Row[];
  ids: readonly string[];
  /** How many rows there are, with those that are not loaded yet. */
  count: number;
  selection: ReadonlySet<string>;
  /** Undefined if rows cannot be selected. */
  onToggle: ((row: Row) => void) | undefined;
  onOpen: ((row: Row) => void) | undefined;
  onMenu: ((row: Row, at?: Point) => void) | undefined;
  onNearEnd: (() => void) | undefined;
  firstInSight: RefObject<number>;
  filter: unknown;
  /** Scrolls with the rows. */
  above: ReactNode;
  embedded: boolean;
}

export interface DataListProps<Row> {
  /** Below those of `usePortion` or `useFirst` it says how many there are, and offers the others. */
  rows: Live<readonly Row[]> | ShownRows<Row> | readonly Row[];
  rowId: (row: Row) => string;
  columns: readonly Column<Row>[];
  /** Shows a row on a phone, which has no room for columns. */
  card: (row: Row, selected: boolean) => ReactNode;
  /** A button at the end of the card. Pressing it does not open the row. */
  cardAction?: (row: Row) => ReactNode;
  /** A heading for several cards that have something in common, such as their day. It is above the first of them. */
  cardHeading?: ((row: Row) => string) | undefined;
  rowHeight?: number;
  /** How many rows there are, if others can be loaded. */
  count?: number | undefined;

  onOpen?: ((row: Row) => void) | undefined;
  /** Opens the row's menu: at the pointer, or as a sheet after a long press. */
  onMenu?: ((row: Row, at?: Point) => void) | undefined;

  /** What the rows were chosen by. With another filter, the list starts again at its top. */
  filter?: unknown;

  /** The initial sort. With `onSort`, the present one. */
  sort?: Sort | undefined;
  onSort?: (sort: Sort) => void;

  /** The ids of the selected rows. `selectedRows` returns the rows for a bulk action. */
  selection?: ReadonlySet<string>;
  /** Makes rows selectable. */
  onSelect?: ((selection: Set<string>) => void) | undefined;
  /** Loads the rows that are not here yet, before all are selected. */
  loadAll?: (() => Promise<readonly Row[]>) | undefined;

  /** Shown next to the table for the row with `activeId`, if the screen is wide enough. */
  detail?: (row: Row) => ReactNode;
  activeId?: string | undefined;
  /** Called instead of `onOpen` if there is room for `detail`. */
  onShow?: ((row: Row) => void) | undefined;

  /** Shown above the rows. On a phone and in a low window it scrolls with them, to leave them more room. */
  above?: ReactNode;
  /** Called when the user approaches the end of the rows, once for each end. */
  onLoadMore?: (() => void) | undefined;
  /** Reloads the rows when a finger pulls the list down. */
  onRefresh?: () => Promise<unknown>;
  /** The surrounding page scrolls, not the list. */
  embedded?: boolean;

  whenLoading?: ReactNode;
  whenEmpty?: ReactNode;
  whenFailed?: ReactNode;
  onRetry?: () => unknown;
  testId?: string;
}

const noRows: readonly never[] = [];
const noSelection: ReadonlySet<string> = new Set();
const detailFrom = 1600;

/**
 * The list of every list screen: a table, or cards on a phone. It fills the available height.
 *
 *     <DataList
 *       rows={useWatch(customersProvider)}
 *       rowId={(customer) => customer.id}
 *       columns={customerColumns}
 *       card={(customer) => <CustomerCard customer={customer} />}
 *       onOpen={(customer) => navigator.push(`/customers/${customer.id}`)}
 *       whenEmpty={<NoCustomers />}
 *     />
 */
export function DataList<Row>(props: DataListProps<Row>) {
  const {
    rowId,
    columns,
    selection = noSelection,
    onSelect,
    onSort,
    onRefresh,
    activeId,
    detail,
    embedded = false,
  } = props;
  const t = useText();
  const [measure, width] = useMeasuredWidth();
  const formFactor = formFactorOf(width);

  const firstInSight = useRef(0);
  const [ownSort, setOwnSort] = useState(props.sort);
  const sort = onSort ? props.sort : ownSort;
  const { count = 0 } = 'count' in props.rows ? props.rows : props;
  const source = 'status' in props.rows ? props.rows : { status: 'data', data: props.rows };
  const rows = useMemo(() => sortRows(source.data ?? noRows, columns, sort), [source.data, columns, sort]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `rowId` may be another function each time, its answers are the same
  const ids = useMemo(() => rows.map(rowId), [rows]);
  const selectable = onSelect !== undefined;
  const [cellWidths, setCellWidths] = useState<CellWidths>({});
  const shownColumns = useMemo(
    () => columnsFor(width, columns, cellWidths, selectable),
    [width, columns, cellWidths, selectable],
  );

  const hasRoom = detail !== undefined && !embedded && width >= detailFrom;
  const onOpen = (hasRoom && props.onShow) || props.onOpen;
  const isCards = formFactor === 'phone';
  const isLow = useIsLow();
  const scrollsAbove = (isCards || isLow) && rows.length > 0;
  function content() {
    if (source.status === 'error' && !source.data) {
      return props.whenFailed ?? <LoadErrorView onRetry={props.onRetry} testId="tvx-data-list.error" />;
    }
    if (rows.length === 0 && source.status === 'loading') {
      return props.whenLoading ?? <Skeleton variant="list" count={6} testId="tvx-data-list.loading" />;
    }
    if (rows.length === 0) {
      return (
        props.whenEmpty ?? (
          <StateView icon={mdiInboxOutline} title={t(nothingToShow)} testId="tvx-data-list.empty" />
        )
      );
    }
    const view: ListViewProps<Row> = {
      rows,
      ids,
      count: Math.max(rows.length, count),
      selection,
      onToggle: onSelect && ((row) => onSelect(toggleRow(ids, selection, rowId(row)))),
      onOpen,
      onMenu: props.onMenu,
      onNearEnd: props.onLoadMore,
      firstInSight,
      filter: props.filter,
      above: scrollsAbove && props.above,
      embedded,
    };
    if (isCards) {
      // After sorting, neighbouring rows no longer share a day.
      const cardHeading = sort ? undefined : props.cardHeading;
      return <CardView {...view} card={props.card} cardAction={props.cardAction} cardHeading={cardHeading} />;
    }
    return (
      <TableView
        {...view}
        columns={shownColumns}
        rowHeight={(props.rowHeight ?? 48) * textScale()}
        onCut={(widths) => setCellWidths((before) => ({ ...before, ...widths }))}
        sort={sort}
        onSort={(key) => (onSort ?? setOwnSort)(nextSort(sort, key))}
        onToggleAll={async () => {
          const all = (await props.loadAll?.())?.map(rowId) ?? ids;
          onSelect?.(toggleAll(all, selection));
        }}
        activeId={activeId}
      />
    );
  }

  const active = rows[ids.indexOf(activeId ?? '')];
  return (
    <div ref={measure} className={embedded ? undefined : styles.list} data-testid={props.testId}>
      <div className={styles.content}>
        {props.above && !scrollsAbove && <div className={styles.above}>{props.above}</div>}
        {onRefresh && !embedded ? (
          <PullToRefresh onRefresh={onRefresh}>{content()}</PullToRefresh>
        ) : (
          content()
        )}
        {'showMore' in props.rows && <Rest of={props.rows} testId={props.testId && `${props.testId}-more`} />}
      </div>
      {hasRoom && active && (
        <aside key={activeId} className={styles.detail} data-testid="tvx-data-list.detail">
          {detail(active)}
        </aside>
      )}
    </div>
  );
}
