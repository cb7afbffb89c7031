/*
 * Keeps the phone rows of a customer and the number on the customer itself in agreement. A change
 * to either brings the customer's id here, and both sides are then written from one choice.
 */
import { groupBy } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { type Rule, through } from './settle.ts';

/** A customer has one primary phone number. If two devices each chose another one, the last to arrive counts. */
export const primaryNumbers: Rule = {
  follows: [through(customerPhones, 'customerId'), through(customers, 'id')],
  async bringUpToDate(shop, ids) {
    const phones = groupBy(
      await shop.find(customerPhones, sql`customer_id IN ${ids}`),
      ({ customerId }) => customerId,
    );
    for (const customer of await shop.find(customers, sql`id IN ${ids}`)) {
      const own = (phones.get(customer.id) ?? []).toSorted((a, b) => b.syncVersion - a.syncVersion);
      // The newest row marked as primary wins: of versions 5 and 9, it is 9. Without a mark, the
      // number on the customer decides, and failing that the row with the lowest version. Without
      // phones, the customer's number becomes null.
      const primary =
        own.find(({ isPrimary }) => isPrimary) ??
        own.find(({ phone }) => phone === customer.primaryPhone) ??
        own.at(-1);
      for (const phone of own) {
        await shop.updateIfChanged(customerPhones, phone, { isPrimary: phone === primary });
      }
      await shop.updateIfChanged(customers, customer, { primaryPhone: primary?.phone ?? null });
    }
  },
};
