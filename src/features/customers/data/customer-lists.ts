import { filteredList } from '#core/shop/filtered-list.ts';
import { shopIdProvider, shopQuery, shopQueryBy } from '#core/shop/shop-query.ts';
import {
  countCustomers,
  everyCustomer,
  isListed,
  listCustomers,
  listCustomerTags,
  listCustomerWilayas,
  searchCustomers,
} from './customer-list.ts';

// The lists of customers, live: what is written anywhere shows here at once.

export const customerList = filteredList('customerList', {
  owner: shopIdProvider,
  unfiltered: everyCustomer,
  where: isListed,
  rows: listCustomers,
  totals: countCustomers,
});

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
