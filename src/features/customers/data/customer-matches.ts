import type { Reader } from '#core/db/database.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import { type CustomerSummary, everyCustomer, isListed, listCustomers } from './customer-list.ts';

/** Whom somebody means by a part of a name or of a phone number; nobody for an empty text. */
async function searchCustomers(
  read: Reader,
  tenantId: string,
  search: string,
  limit = 8,
): Promise<CustomerSummary[]> {
  return search.trim() ? listCustomers(read, isListed(tenantId, { ...everyCustomer, search }), limit) : [];
}

/**
 * The same, live. Each text has an answer of its own, so a late one never takes the place of a newer.
 *
 *     const matches = useWatch(customerMatchesProvider({ search: 'amel', limit: 5 })).data ?? [];
 */
export const customerMatchesProvider = shopQueryBy(
  'customerMatches',
  [],
  (read, tenantId, { search, limit }: { search: string; limit: number }) =>
    searchCustomers(read, tenantId, search, limit),
);
