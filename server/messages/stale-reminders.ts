import { type Sql, sql } from '#core/db/sql.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { messages } from '#core/db/tables/messages.ts';
import {
  findRecipients,
  hasHeardSince,
  isStillNews,
  isWaitingReminder,
} from '#features/messages/data/index.ts';
import { type Rule, through } from '../rules/settle.ts';

/**
 * Takes back a waiting reminder once the device was collected or its customer has heard of it in another way, and keeps it
 * addressed to their main number. If they have none any more, there is a new reminder as soon as they have.
 */
export const staleReminders: Rule = {
  follows: [
    through(customers, 'id'),
    through(cases, 'customerId'),
    through(customerPhones, 'customerId'),
    through(caseContacts, 'customerId'),
    through(messages, 'customerId'),
  ],
  async bringUpToDate(shop, ids) {
    const waiting = await shop.find(
      messages,
      sql`id IN (SELECT m.id FROM ${messages} m WHERE m.customer_id IN ${ids} AND ${isWaitingReminder})`,
    );
    if (waiting.length === 0) return;
    const those = async (condition: Sql) => {
      const found = await shop.find(
        messages,
        sql`id IN (SELECT m.id FROM ${messages} m JOIN ${cases} c ON c.id = m.case_id
            WHERE m.id IN ${waiting.map(({ id }) => id)} AND ${condition})`,
      );
      return new Set(found.map(({ id }) => id));
    };
    const needed = await those(isStillNews);
    const heard = await those(hasHeardSince(sql`m.created_at`));
    for (const reminder of waiting) {
      const customer = await shop.read(customers, reminder.customerId);
      const [toAddress] = needed.has(reminder.id)
        ? await findRecipients(shop.tx, reminder.customerId, customer?.primaryPhone ?? null)
        : [];
      // When they heard of it stays known, also if the record is merged with another one later.
      const takenBack = { status: 'cancelled', sentAt: heard.has(reminder.id) ? shop.now : null } as const;
      await shop.updateIfChanged(messages, reminder, toAddress ? { toAddress } : takenBack);
    }
  },
};
