import { syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { family, liveBy, service, state } from '#core/providers/index.ts';
import {
  countCustomers,
  everyCustomer,
  listCustomers,
  listCustomerTags,
  listCustomerWilayas,
  searchCustomers,
} from './customer-list.ts';

// The lists of customers, live: what is written anywhere shows here at once.

const shopIdProvider = service('customersShopId', (ref) => ref.watch(syncSessionProvider)?.tenantId);

/** Starts anew each time the list is opened. */
export const customerListFilterProvider = state('customerListFilter', () => everyCustomer, {
  whileWatched: true,
});

export const customerListProvider = liveBy('customerList', shopIdProvider, [], (ref, shopId) => {
  const filter = ref.watch(customerListFilterProvider);
  return ref.watch(appDatabaseProvider).watch((read) => listCustomers(read, shopId, filter));
});

export const customerListCountsProvider = liveBy(
  'customerListCounts',
  shopIdProvider,
  { total: 0, withDebt: 0 },
  (ref, shopId) => {
    const filter = ref.watch(customerListFilterProvider);
    return ref.watch(appDatabaseProvider).watch((read) => countCustomers(read, shopId, filter));
  },
);

export const customerTagOptionsProvider = liveBy('customerTagOptions', shopIdProvider, [], (ref, shopId) =>
  ref.watch(appDatabaseProvider).watch((read) => listCustomerTags(read, shopId)),
);

export const customerWilayaOptionsProvider = liveBy(
  'customerWilayaOptions',
  shopIdProvider,
  [],
  (ref, shopId) => ref.watch(appDatabaseProvider).watch((read) => listCustomerWilayas(read, shopId)),
);

/**
 * Whom somebody means by what they type. Each text has an answer of its own, so a late one never takes the place of a
 * newer.
 *
 *     const matches = useWatch(customerMatchesProvider({ search: 'amel', limit: 5 })).data ?? [];
 */
export const customerMatchesProvider = family(({ search, limit }: { search: string; limit: number }) =>
  liveBy(`customerMatches ${limit} ${search}`, shopIdProvider, [], (ref, shopId) =>
    ref.watch(appDatabaseProvider).watch((read) => searchCustomers(read, shopId, search, limit)),
  ),
);
