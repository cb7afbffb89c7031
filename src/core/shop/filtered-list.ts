import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Reader } from '#core/db/database.ts';
import { every, type Sql } from '#core/db/sql.ts';
import { withoutSample } from '#core/db/without-sample.ts';
import {
  family,
  type LiveProvider,
  liveBy,
  type Provider,
  type Ref,
  type StateProvider,
  service,
  state,
} from '#core/providers/index.ts';
import { nowProvider } from '#core/time/now.ts';
import { memberState } from './member-state.ts';

/** What every list's filter contains. */
export interface ListFilter {
  readonly search: string;
}

interface ListOptions<Owner, Filter, Row, Totals, Layout> {
  /** Whose rows the list shows, usually `viewerProvider`. The list starts again when it changes. */
  owner: Provider<Owner | undefined>;
  /** The filter that shows all rows. */
  unfiltered: Filter;
  /** The condition that the rows, their count and their totals share. */
  where: (owner: Owner, filter: Filter, now: number) => Sql;
  rows: (
    read: Reader,
    where: Sql,
    limit: number,
    owner: Owner,
    layout: Layout | undefined,
  ) => Promise<readonly Row[]>;
  /** If it decides which rows are read first. */
  layout?: Provider<Layout>;
  /**
   * A condition on the row whose number was typed. It stands first, so that "41" shows `MNT-000041` before all others with
   * these digits. Undefined for other texts.
   */
  meant?: (search: string) => Sql | undefined;
  /** The number of rows, and other sums over all of them. */
  totals: (read: Reader, where: Sql, owner: Owner) => Promise<Totals>;
  /** The totals are figures of the shop, so they leave out the sample data. */
  totalsAreFigures?: boolean;
  pageSize?: number;
  /** Whether the filter survives closing the page. */
  keepsFilter?: boolean;
}

export interface FilteredList<Filter, Row, Totals> {
  readonly unfiltered: Filter;
  readonly pageSize: number;
  readonly filter: StateProvider<Filter>;
  readonly limit: StateProvider<number>;
  readonly rows: LiveProvider<readonly Row[]>;
  /** All rows, however many there are, for an export. */
  readonly everyRow: LiveProvider<readonly Row[]>;
  readonly totals: LiveProvider<Totals | undefined>;
}

/** SQLite's value for no limit. */
const noLimit = -1;

/**
 * A live list with search and filters. Its rows and totals come from the same condition, so they always agree. No member sees
 * the filter of another.
 *
 *     export const customerList = filteredList('customerList', {
 *       owner: viewerProvider,
 *       unfiltered: everyCustomer,
 *       where: passes, // (viewer, filter, now) => Sql
 *       rows: listCustomers, // (read, where, limit) => Promise<CustomerSummary[]>
 *       totals: countCustomers, // (read, where) => Promise<{ count, withDebt }>
 *     });
 *
 * Screens read it with `useFilteredList`, and show it in a `ListPage`.
 */
export function filteredList<
  Owner,
  Filter extends ListFilter,
  Row extends { readonly id: unknown },
  Totals extends { count: number },
  Layout = undefined,
>(name: string, options: ListOptions<Owner, Filter, Row, Totals, Layout>): FilteredList<Filter, Row, Totals> {
  const { owner, unfiltered, totalsAreFigures = false, pageSize = 200, keepsFilter = false } = options;
  const whileWatched = !keepsFilter;

  const filter = memberState(`${name}Filter`, () => unfiltered, { whileWatched });

  // A new filter starts with one page of rows.
  const limit = state(
    `${name}Limit`,
    (ref) => {
      ref.watch(filter);
      return pageSize;
    },
    { whileWatched },
  );

  // Of its own, so that time passing runs the queries again only where the filter depends on it.
  const condition = family((whose: Owner) =>
    service(`${name}Where`, (ref) => options.where(whose, ref.watch(filter), ref.watch(nowProvider)), {
      whileWatched: true,
    }),
  );

  function query<T>(ref: Ref, whose: Owner, load: (read: Reader, where: Sql) => Promise<T>) {
    const where = ref.watch(condition(whose));
    return ref.watch(appDatabaseProvider).watch((read) => load(read, where));
  }

  return {
    unfiltered,
    pageSize,
    filter,
    limit,
    rows: liveBy(name, owner, [], (ref, whose) => {
      const most = ref.watch(limit);
      const meant = options.meant?.(ref.watch(filter).search);
      const layout = options.layout && ref.watch(options.layout);
      return query(ref, whose, async (read, where) => {
        if (!meant) return options.rows(read, where, most, whose, layout);
        const [first, listed] = await Promise.all([
          options.rows(read, every(where, meant), most, whose, layout),
          options.rows(read, where, most, whose, layout),
        ]);
        return [...first, ...listed.filter(({ id }) => !first.some((row) => row.id === id))];
      });
    }),
    everyRow: liveBy(`${name}Whole`, owner, [], (ref, whose) =>
      query(ref, whose, (read, where) => options.rows(read, where, noLimit, whose, undefined)),
    ),
    totals: liveBy(`${name}Totals`, owner, undefined, (ref, whose) =>
      query<Totals | undefined>(ref, whose, (read, where) =>
        options.totals(totalsAreFigures ? withoutSample(read) : read, where, whose),
      ),
    ),
  };
}
