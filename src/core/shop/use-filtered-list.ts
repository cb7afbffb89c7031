import { useState } from 'react';
import { sameValue } from '#core/data/same-value.ts';
import type { Live } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useStateOf } from '#core/ui/form/use-state-of.ts';
import type { Column } from '#core/ui/list/column.ts';
import { type Sort, sortRows } from '#core/ui/list/sort-rows.ts';
import type { FilteredList, ListFilter } from './filtered-list.ts';

/** A filtered list in the form in which a screen uses it. */
export interface ListInUse<Filter, Row, Totals = { count: number }> {
  readonly filter: Filter;
  readonly rows: Live<readonly Row[]>;
  /** The totals of all rows that pass the filter, not only the loaded ones; undefined until they are known. */
  readonly totals: Totals | undefined;
  /** How the member has sorted the table. */
  readonly sort: Sort | undefined;
  /** Whether a search or filter may be the reason for an empty list. */
  readonly isFiltered: boolean;
  /** Whether a filter other than the search is on. */
  readonly hasFilters: boolean;

  change(changed: Partial<Filter>): void;
  clear(): void;
  sortBy(sort: Sort): void;
  retry(): void;
  /** Undefined if all rows are loaded. */
  readonly loadMore: (() => void) | undefined;
  /** Shows all rows at once, so that they can be selected. Undefined if they are shown already. */
  readonly loadAll: (() => Promise<readonly Row[]>) | undefined;
  /** All rows that pass the filter, in the order of the table, for an export. */
  everyRow(columns: readonly Column<Row>[]): Promise<readonly Row[]>;
}

/**
 * A list's filter and rows, with functions to change them.
 *
 *     const list = useFilteredList(customerList);
 *     list.change({ withDebt: true });
 */
export function useFilteredList<Filter extends ListFilter, Row, Totals extends { count: number }>(
  list: FilteredList<Filter, Row, Totals>,
): ListInUse<Filter, Row, Totals> {
  const container = useContainer();
  const filter = useWatch(list.filter);
  const [sort, setSort] = useState<Sort>();
  const page = useWatch(list.rows);
  const [isWhole, setWhole] = useStateOf(filter, () => false);
  // After sorting, the first rows may be among those not loaded yet, so all are read.
  const readsAll = sort !== undefined || isWhole;
  const whole = useWatch(readsAll ? list.everyRow : list.rows);
  const rows = whole.data ? whole : page;
  const limit = useWatch(list.limit);
  const totals = useWatch(list.totals).data;
  const shown = rows.data?.length ?? 0;
  const isFull = !readsAll && shown >= limit;
  const changed = (Object.keys(list.unfiltered) as (keyof Filter)[]).filter(
    (field) => !sameValue(filter[field], list.unfiltered[field]),
  );
  return {
    filter,
    rows,
    totals,
    sort,
    isFiltered: changed.length > 0,
    hasFilters: changed.some((field) => field !== 'search'),

    change: (changed) => container.set(list.filter, (current) => ({ ...current, ...changed })),
    clear: () => container.set(list.filter, list.unfiltered),
    sortBy: setSort,
    retry: () => container.refresh(list.rows),
    loadMore: isFull ? () => container.set(list.limit, limit + list.pageSize) : undefined,
    loadAll:
      totals && shown < totals.count
        ? () => {
            setWhole(() => true);
            return container.load(list.everyRow);
          }
        : undefined,
    everyRow: async (columns) => sortRows(await container.load(list.everyRow), columns, sort),
  };
}
