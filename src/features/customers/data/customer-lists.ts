import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Reader } from '#core/db/database.ts';
import { type LiveProvider, liveBy, state } from '#core/providers/index.ts';
import { shopIdProvider, shopQuery, shopQueryBy } from '#core/shop/shop-query.ts';
import {
  type CustomerListFilter,
  countCustomers,
  everyCustomer,
  listCustomers,
  listCustomerTags,
  listCustomerWilayas,
  searchCustomers,
} from './customer-list.ts';

// The lists of customers, live: what is written anywhere shows here at once.

/** Starts anew each time the list is opened. */
export const customerListFilterProvider = state('customerListFilter', () => everyCustomer, {
  whileWatched: true,
});

export const customerListProvider = filtered('customerList', [], listCustomers);

export const customerListCountsProvider = filtered(
  'customerListCounts',
  { total: 0, withDebt: 0 },
  countCustomers,
);

export const customerTagOptionsProvider = shopQuery('customerTagOptions', [], listCustomerTags);

export const customerWilayaOptionsProvider = shopQuery('customerWilayaOptions', [], listCustomerWilayas);

/**
 * Whom somebody means by what they type. Each text has an answer of its own, so a late one never takes the place of a
 * newer.
 *
 *     const matches = useWatch(customerMatchesProvider({ search: 'amel', limit: 5 })).data ?? [];
 */
export const customerMatchesProvider = shopQueryBy(
  'customerMatches',
  [],
  (read, tenantId, { search, limit }: { search: string; limit: number }) =>
    searchCustomers(read, tenantId, search, limit),
);

function filtered<T>(
  name: string,
  without: NoInfer<T>,
  load: (read: Reader, tenantId: string, filter: CustomerListFilter) => Promise<T>,
): LiveProvider<T> {
  return liveBy(name, shopIdProvider, without, (ref, tenantId) => {
    const filter = ref.watch(customerListFilterProvider);
    return ref.watch(appDatabaseProvider).watch((read) => load(read, tenantId, filter));
  });
}
