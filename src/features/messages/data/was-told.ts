import { type ContactChannel, type MessageEvent, reachedOutcomes } from '#core/codes/contacts.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { messages } from '#core/db/tables/messages.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';

/**
 * Whether the customer already knows about the repair's current status, from a message or a call. Queued messages count
 * as well. Nobody has to hear of a sample, whose made-up number may be somebody's.
 */
export async function wasTold(read: Reader, caseId: string, event: MessageEvent): Promise<boolean> {
  const found = await read.first(
    sql`SELECT c.id FROM ${cases} c WHERE c.id = ${caseId} AND (c.is_demo
          OR EXISTS (SELECT 1 FROM ${messages} m WHERE ${newsOf(event)} AND m.status NOT IN ('cancelled', 'failed'))
          OR EXISTS (SELECT 1 FROM ${caseContacts} k WHERE k.case_id = c.id AND ${notDeleted('k')}
            AND k.context = ${contexts[event] ?? ''} AND k.outcome IN ${reachedOutcomes} AND NOT ${byStrayMessage}
            AND k.occurred_at >= max(c.status_changed_at, ${timeOf(event)})))`,
    pick(cases, 'id'),
  );
  return found !== undefined;
}

/** The topics of calls that make a message unnecessary. */
const contexts: Partial<Record<MessageEvent, string>> = { quote_ready: 'quote', ready_for_pickup: 'ready' };

/** Whether the message `m` went to a number that has turned out to be a stranger's. One that was typed again counts anew. */
const wentAstray = sql`((SELECT p.flagged_wrong_number_at FROM ${customerPhones} p
  WHERE p.customer_id = m.customer_id AND p.phone = m.to_address
  ORDER BY p.deleted_at IS NOT NULL, p.created_at DESC LIMIT 1) IS NOT NULL)`;

/** The same for the message that counts as the contact `k`. */
export const byStrayMessage = sql`EXISTS (SELECT 1 FROM ${messages} m WHERE m.id = k.message_id AND ${wentAstray})`;

/** A condition on the messages `m`: they tell this news of the repair `c`, not what was so before. */
function newsOf(event: MessageEvent, kinds: readonly MessageEvent[] = [event]): Sql {
  return sql`m.case_id = c.id AND m.event IN ${kinds} AND ${notDeleted('m')} AND NOT ${wentAstray}
    AND COALESCE(m.sent_at, m.created_at) >= ${timeOf(event)}`;
}

/** Since when the news about the repair `c` has been so. */
function timeOf(event: MessageEvent): Sql {
  switch (event) {
    case 'ready_for_pickup':
      // Customers may be told that a device is ready slightly before it is marked so.
      return sql`min(COALESCE(c.completed_at, c.status_changed_at), c.status_changed_at)`;
    case 'quote_ready':
      return sql`max(c.status_changed_at, COALESCE((SELECT max(v.created_at) FROM ${quoteVersions} v
        WHERE v.case_id = c.id AND v.cycle = c.current_cycle AND ${notDeleted('v')}), 0))`;
    case 'not_repairable':
      return sql`COALESCE((SELECT max(i.decision_at) FROM ${caseItems} i WHERE i.case_id = c.id
        AND i.cycle = c.current_cycle AND i.decision = 'not_repairable' AND ${notDeleted('i')}), c.status_changed_at)`;
    default:
      return sql`c.status_changed_at`;
  }
}

export interface SentMessage {
  readonly id: string;
  readonly channel: ContactChannel;
}

/** The message that told the customer to collect their device, if there is one. A reminder says the same. */
export const readyMessageProvider = queryOfCase('readyMessage', undefined, (read, _viewer, caseId) =>
  findReadyMessage(read, caseId),
);

const callsToCollect: readonly MessageEvent[] = ['ready_for_pickup', 'uncollected_reminder'];

export function findReadyMessage(read: Reader, caseId: string): Promise<SentMessage | undefined> {
  return read.first(
    sql`SELECT m.id, m.channel FROM ${messages} m JOIN ${cases} c ON c.id = m.case_id
        WHERE c.id = ${caseId} AND ${newsOf('ready_for_pickup', callsToCollect)} AND m.status NOT IN ('queued', 'cancelled', 'failed')
        ORDER BY m.sent_at DESC LIMIT 1`,
    pick(messages, 'id', 'channel'),
  );
}
