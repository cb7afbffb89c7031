import { useState } from 'react';
import { sameValue } from '#core/data/same-value.ts';
import type { Live } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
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
  /** All rows that pass the filter, in the order of the table, for an export. */
  everyRow(columns: readonly Column<Row>[]): Promise<readonly Row[]>;
}

/**
 * A list's filter and rows, with functions to change them.
 *
 *     const list = useFilteredList(customerList);
 *     list.change({ withDebt: true });
 */
export function useFilteredList<Filter extends ListFilter, Row, Totals>(
  list: FilteredList<Filter, Row, Totals>,
): ListInUse<Filter, Row, Totals> {
  const container = useContainer();
  const filter = useWatch(list.filter);
  const [sort, setSort] = useState<Sort>();
  const page = useWatch(list.rows);
  // After sorting, the first rows may be among those not loaded yet, so all are read.
  const whole = useWatch(sort ? list.everyRow : list.rows);
  const rows = whole.data ? whole : page;
  const limit = useWatch(list.limit);
  const totals = useWatch(list.totals).data;
  const isFull = !sort && (rows.data?.length ?? 0) >= limit;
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
    everyRow: async (columns) => sortRows(await container.load(list.everyRow), columns, sort),
  };
}
