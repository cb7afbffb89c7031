import { shopQueryBy } from '#core/shop/shop-query.ts';
import { everyCustomer, filteredBy, listCustomers } from './customer-list.ts';

/**
 * The customers who match a part of a name or a phone number; none for an empty text. Each text has its own query, so
 * a slow answer never replaces that of a newer text.
 *
 *     const matches = useWatch(customerMatchesProvider({ search: 'amel', limit: 5 })).data ?? [];
 */
export const customerMatchesProvider = shopQueryBy(
  'customerMatches',
  [],
  async (read, viewer, { search, limit }: { search: string; limit: number }) =>
    search.trim() ? listCustomers(read, filteredBy(viewer, { ...everyCustomer, search }), limit) : [],
);

/** The customer who was picked from a list. */
export interface PickedCustomer {
  readonly id: string;
  readonly name: string;
  readonly phone: string | null;
}
