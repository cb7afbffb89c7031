/*
 * Shows the list page with rows, with a search that finds nothing, with no rows yet and after a
 * failed load. `ListPages` hands each sample its rows, and `SamplePage` turns them into a list
 * through `useSampleList`, which holds the filter and the sort in state. A search or a pressed
 * chip goes back through `change`, and the rows are filtered again on the next render.
 */
import { mdiPlus, mdiWrenchOutline } from '@mdi/js';
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import type { Live } from '#core/providers/index.ts';
import type { ListInUse } from '#core/shop/use-filtered-list.ts';
import { FilterChips } from '../chips/filter-chips.tsx';
import { MetricTile } from '../figures/metric-tile.tsx';
import { MetricTiles } from '../figures/metric-tiles.tsx';
import { Sample } from '../gallery/sample.tsx';
import { Screen } from '../gallery/screen.tsx';
import { ListPage } from './list-page.tsx';
import { menuColumn } from './menu-column.tsx';
import { someList } from './some-list.tsx';
import { type SomeRepair, someRepairs } from './some-repairs.ts';
import type { Sort } from './sort-rows.ts';

const repairs = text('Réparations', 'Repairs', 'الإصلاحات');
const newRepair = text('Nouvelle réparation', 'New repair', 'إصلاح جديد');
const searchHint = text('Nom ou référence…', 'Name or reference…', 'الاسم أو المرجع…');
const owing = text('Avec solde', 'With balance', 'عليها رصيد');
const total = text('Total', 'Total', 'المجموع');
const empty = text('Aucune réparation', 'No repairs yet', 'لا توجد إصلاحات بعد');
const failed = text('Impossible de charger.', 'Could not load.', 'تعذّر التحميل.');

interface Filter {
  readonly search: string;
  readonly owing: boolean;
}

/** A list without a database, which is searched, filtered and sorted in memory. */
function useSampleList(all: Live<readonly SomeRepair[]>, search: string): ListInUse<Filter, SomeRepair> {
  // `search` only sets the first value. From then on the state decides, so typing in a sample
  // replaces the search it began with.
  const [filter, setFilter] = useState<Filter>({ search, owing: false });
  const [sort, sortBy] = useState<Sort>();
  // Without data this is an empty array, so the filter also runs for a failed load. An empty
  // search matches every customer, and `owing` leaves out a balance of 0.
  const rows = (all.data ?? []).filter(
    ({ customer, balance }) => customer.includes(filter.search) && (!filter.owing || balance > 0),
  );
  // A state other than `data` passes through as it is, so the page can show the failure.
  // `hasFilters` leaves out the search: with a search alone the toolbar gets no button to clear
  // filters, yet `isFiltered` makes the page say that nothing was found.
  return {
    filter,
    rows: all.status === 'data' ? { status: 'data', data: rows } : all,
    totals: all.data && { count: rows.length },
    sort,
    isFiltered: filter.owing || filter.search !== '',
    hasFilters: filter.owing,
    // Merges a partial change, so pressing the chip keeps the search and searching keeps the chip.
    change: (changed) => setFilter({ ...filter, ...changed }),
    clear: () => setFilter({ search: '', owing: false }),
    sortBy,
    retry: () => {},
    loadMore: undefined,
    loadAll: undefined,
    everyRow: async () => rows,
  };
}

function SamplePage({ all, search = '' }: { all: Live<readonly SomeRepair[]>; search?: string }) {
  const t = useText();
  const list = useSampleList(all, search);
  // The same object serves as `primary` and as the action of `empty`. `ListPage` compares their
  // `onPress` by identity to see that the empty list already offers the main action, so two
  // separate functions would not match.
  const create = { label: t(newRepair), icon: mdiPlus, onPress: () => {} };
  // The amounts grow with the index: 1,250,000, then 2,500,000, then 3,750,000.
  const tiles = [t(total), t(repairs), t(owing)].map((label, index) => (
    <MetricTile key={label} label={label} amount={1_250_000 * (index + 1)} />
  ));
  return (
    <ListPage
      name="sample"
      list={list}
      title={t(repairs)}
      primary={create}
      searchHint={t(searchHint)}
      filters={
        <FilterChips
          options={[{ value: 'owing', label: t(owing) }]}
          selected={new Set(list.filter.owing ? ['owing'] : [])}
          onChange={(chosen) => list.change({ owing: chosen.has('owing') })}
        />
      }
      totals={list.totals && list.totals.count > 0 && <MetricTiles label={t(total)}>{tiles}</MetricTiles>}
      columns={columns}
      card={someList.card}
      cardHeading={(repair) => repair.reference.slice(0, -1)}
      onOpen={() => {}}
      onMenu={() => {}}
      empty={{ icon: mdiWrenchOutline, title: t(empty), action: create }}
      loadFailed={t(failed)}
    />
  );
}

const columns = [...someList.columns, menuColumn];

export function ListPages() {
  // `as const` keeps each `status` a literal and each entry a pair, which the types of
  // `SamplePage` need.
  const samples = [
    ['rows and totals', { all: { status: 'data', data: someRepairs(200) } }],
    ['nothing found', { all: { status: 'data', data: someRepairs(20) }, search: 'zzz' }],
    ['nothing yet', { all: { status: 'data', data: [] } }],
    ['failed', { all: { status: 'error', error: new Error() } }],
  ] as const;
  return samples.map(([name, sample]) => (
    <Sample key={name} name={name} wide>
      <Screen>
        <SamplePage {...sample} />
      </Screen>
    </Sample>
  ));
}
