import { shopQueryBy } from '#core/shop/shop-query.ts';
import { everyCustomer, filteredBy, listCustomers } from './customer-list.ts';

/**
 * Whom somebody means by a part of a name or of a phone number; nobody for an empty text. Each text has an answer of its
 * own, so a late one never takes the place of a newer.
 *
 *     const matches = useWatch(customerMatchesProvider({ search: 'amel', limit: 5 })).data ?? [];
 */
export const customerMatchesProvider = shopQueryBy(
  'customerMatches',
  [],
  async (read, viewer, { search, limit }: { search: string; limit: number }) =>
    search.trim() ? listCustomers(read, filteredBy(viewer, { ...everyCustomer, search }), limit) : [],
);

/** The one whom they chose. */
export interface PickedCustomer {
  readonly id: string;
  readonly name: string;
  readonly phone: string | null;
}
