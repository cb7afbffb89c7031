import { notDeleted } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { messages } from '#core/db/tables/messages.ts';
import { findRecipients } from '#features/messages/data/index.ts';
import { type Rule, through } from '../rules/settle.ts';

/**
 * Cancels a queued reminder once the device was collected, and redirects it if the phone number is no longer the
 * customer's.
 */
export const staleReminders: Rule = {
  follows: [
    through(cases, 'id'),
    {
      table: customerPhones,
      concerned: (ids) =>
        sql`SELECT DISTINCT c.id FROM ${customerPhones} p JOIN ${cases} c ON c.customer_id = p.customer_id
            WHERE p.id IN ${ids} AND c.status = 'ready_for_pickup'`,
    },
  ],
  async bringUpToDate(shop, ids) {
    const waiting = sql`status = 'queued' AND event = 'uncollected_reminder'`;
    const gone = sql`SELECT id FROM ${cases} WHERE id IN ${ids} AND (status <> 'ready_for_pickup' OR NOT ${notDeleted()})`;
    for (const { id } of await shop.find(messages, sql`${waiting} AND case_id IN (${gone})`)) {
      await shop.update(messages, id, { status: 'cancelled' });
    }
    const numbers = sql`SELECT p.phone FROM ${customerPhones} p WHERE p.customer_id = ${messages}.customer_id
        AND ${notDeleted('p')} AND p.flagged_wrong_number_at IS NULL`;
    const astray = sql`${waiting} AND case_id IN ${ids} AND to_address NOT IN (${numbers})`;
    for (const { id, customerId } of await shop.find(messages, astray)) {
      const [toAddress] = customerId === null ? [] : await findRecipients(shop.tx, customerId, null);
      await shop.update(messages, id, toAddress ? { toAddress } : { status: 'cancelled' });
    }
  },
};
