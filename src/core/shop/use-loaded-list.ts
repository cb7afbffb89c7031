import { useState } from 'react';
import { sameValue } from '#core/data/same-value.ts';
import type { LiveProvider } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { type Sort, sortRows } from '#core/ui/list/sort-rows.ts';
import type { ListFilter } from './filtered-list.ts';
import type { ListInUse } from './use-filtered-list.ts';

/**
 * A list whose rows are all loaded at once, such as an answer of the server. It is searched and filtered in memory.
 *
 *     const list = useLoadedList(teamProvider, wholeTeam, (member, filter) => member.name.includes(filter.search));
 */
export function useLoadedList<Filter extends ListFilter, Row>(
  provider: LiveProvider<readonly Row[]>,
  unfiltered: Filter,
  passes: (row: Row, filter: Filter) => boolean,
): ListInUse<Filter, Row> {
  const container = useContainer();
  const all = useWatch(provider);
  const [filter, setFilter] = useState(unfiltered);
  const [sort, sortBy] = useState<Sort>();
  const rows = all.data?.filter((row) => passes(row, filter));
  return {
    filter,
    rows: rows ? { status: 'data', data: rows } : (all as ListInUse<Filter, Row>['rows']),
    totals: rows && { count: rows.length },
    sort,
    isFiltered: !sameValue(filter, unfiltered),
    hasFilters: !sameValue({ ...filter, search: '' }, { ...unfiltered, search: '' }),
    change: (changed) => setFilter({ ...filter, ...changed }),
    clear: () => setFilter(unfiltered),
    sortBy,
    retry: () => container.refresh(provider),
    loadMore: undefined,
    loadAll: undefined,
    everyRow: async (columns) => sortRows(rows ?? [], columns, sort),
  };
}
