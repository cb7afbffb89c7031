import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { messages } from '#core/db/tables/messages.ts';
import { type Rule, through } from '../rules/settle.ts';

/** Whoever has fetched their device must not be reminded of it by a message that still waits. */
export const staleReminders: Rule = {
  follows: [through(cases, 'id')],
  async bringUpToDate(shop, ids) {
    const gone = sql`SELECT id FROM ${cases} WHERE id IN ${ids} AND status <> 'ready_for_pickup'`;
    const waiting = sql`status = 'queued' AND event = 'uncollected_reminder' AND case_id IN (${gone})`;
    for (const { id } of await shop.find(messages, waiting)) {
      await shop.update(messages, id, { status: 'cancelled' });
    }
  },
};
