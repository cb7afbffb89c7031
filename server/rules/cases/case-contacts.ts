import { sql } from '#core/db/sql.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { messages } from '#core/db/tables/messages.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { readLastContacts } from '#features/messages/data/index.ts';
import { type Rule, through } from '../settle.ts';

/** When a customer was last contacted about a repair, and whether they are waiting for a call. */
export const lastContacts: Rule = {
  follows: [
    through(cases, 'id'),
    through(caseContacts, 'caseId'),
    through(messages, 'caseId'),
    through(quoteVersions, 'caseId'),
    // Whoever turns out to be a stranger got the messages about all repairs of the customer.
    {
      table: customerPhones,
      concerned: (ids) =>
        sql`SELECT c.id FROM ${customerPhones} p JOIN ${cases} c ON c.customer_id = p.customer_id WHERE p.id IN ${ids}`,
    },
  ],
  async bringUpToDate(shop, ids) {
    const found = await readLastContacts(shop.tx, ids);
    for (const repair of await shop.find(cases, sql`id IN ${ids}`)) {
      await shop.updateIfChanged(cases, repair, found.get(repair.id)!);
    }
  },
};
