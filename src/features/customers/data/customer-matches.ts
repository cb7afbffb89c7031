import { nothing, readPortion } from '#core/db/portion.ts';
import { every, sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import { byLastVisit, everyCustomer, filteredBy, readCustomers } from './customer-list.ts';

/**
 * The customers who match a part of a name or a phone number; none for an empty text. Each text has its own query, so
 * a slow answer never replaces that of a newer text.
 *
 *     const matches = usePortion(5, (limit) => customerMatchesProvider({ search: 'amel', limit }));
 */
export const customerMatchesProvider = shopQueryBy(
  'customerMatches',
  nothing,
  async (read, viewer, { search, limit, without }: CustomerMatches) => {
    if (!search.trim()) return nothing;
    const isOther = without !== undefined && sql`id <> ${without}`;
    const all = sql`SELECT id FROM ${customers}
      WHERE ${every(filteredBy(viewer, { ...everyCustomer, search }), isOther)}`;
    return readPortion(read, { all, by: byLastVisit, limit }, (first) => readCustomers(read, first));
  },
);

interface CustomerMatches {
  readonly search: string;
  readonly limit: number;
  /** The id of a customer whose other record is looked for. */
  readonly without?: string;
}

/** The customer who was picked from a list. */
export interface PickedCustomer {
  readonly id: string;
  readonly name: string;
  readonly phone: string | null;
}
