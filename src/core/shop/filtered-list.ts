import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Reader } from '#core/db/database.ts';
import type { Sql } from '#core/db/sql.ts';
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

/** What the filter of any list has. */
export interface ListFilter {
  readonly search: string;
}

interface ListOptions<Owner, Filter, Row, Totals> {
  /** Whose rows they are, and what else they follow: `viewerProvider` for most lists. */
  owner: Provider<Owner | undefined>;
  /** The filter that lets everything pass. */
  unfiltered: Filter;
  /** The one condition that the rows, their count and their totals share. */
  where: (owner: Owner, filter: Filter, now: number) => Sql;
  rows: (read: Reader, where: Sql, limit: number, owner: Owner) => Promise<readonly Row[]>;
  /** How many rows there are, and whatever else is said of all of them. */
  totals: (read: Reader, where: Sql, owner: Owner) => Promise<Totals>;
  /** The totals are figures of the shop: what a new one tries out does not count. */
  totalsAreFigures?: boolean;
  pageSize?: number;
  /** The page finds its filter again when it is opened anew. Otherwise a filter ends with the page. */
  keepsFilter?: boolean;
}

export interface FilteredList<Filter, Row, Totals> {
  readonly unfiltered: Filter;
  readonly pageSize: number;
  readonly filter: StateProvider<Filter>;
  readonly limit: StateProvider<number>;
  readonly rows: LiveProvider<readonly Row[]>;
  /** Those beyond the limit too, for an export. */
  readonly everyRow: LiveProvider<readonly Row[]>;
  readonly totals: LiveProvider<Totals | undefined>;
}

/** What SQLite takes for no limit. */
const noLimit = -1;

/**
 * A list that is searched and filtered, live. Its rows and its totals follow from one condition, so they never disagree.
 * Nobody meets the filter of another member.
 *
 *     export const customerList = filteredList('customerList', {
 *       owner: viewerProvider,
 *       unfiltered: everyCustomer,
 *       where: passes, // (viewer, filter, now) => Sql
 *       rows: listCustomers, // (read, where, limit) => Promise<CustomerSummary[]>
 *       totals: countCustomers, // (read, where) => Promise<{ count, withDebt }>
 *     });
 *
 * A screen gets it from `useFilteredList`, and shows it in a `ListPage`.
 */
export function filteredList<Owner, Filter extends ListFilter, Row, Totals extends { count: number }>(
  name: string,
  options: ListOptions<Owner, Filter, Row, Totals>,
): FilteredList<Filter, Row, Totals> {
  const { owner, unfiltered, totalsAreFigures = false, pageSize = 200, keepsFilter = false } = options;
  const whileWatched = !keepsFilter;

  const filter = memberState(`${name}Filter`, () => unfiltered, { whileWatched });

  // Another filter begins with one page again.
  const limit = state(
    `${name}Limit`,
    (ref) => {
      ref.watch(filter);
      return pageSize;
    },
    { whileWatched },
  );

  // Only a filter that depends on the time is asked again as time goes by.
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
      return query(ref, whose, (read, where) => options.rows(read, where, most, whose));
    }),
    everyRow: liveBy(`${name}Whole`, owner, [], (ref, whose) =>
      query(ref, whose, (read, where) => options.rows(read, where, noLimit, whose)),
    ),
    totals: liveBy(`${name}Totals`, owner, undefined, (ref, whose) =>
      query<Totals | undefined>(ref, whose, (read, where) =>
        options.totals(totalsAreFigures ? withoutSample(read) : read, where, whose),
      ),
    ),
  };
}
