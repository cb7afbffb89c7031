import { reachedOutcomes } from '#core/codes/contacts.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { messages } from '#core/db/tables/messages.ts';

type Contact = Pick<
  Row<typeof caseContacts>,
  'customerId' | 'channel' | 'outcome' | 'phoneUsed' | 'messageId' | 'occurredAt'
>;

/**
 * Finds out from a contact whether a number is wrong, or right after all. Returns the numbers to update. Devices and
 * the server both use this, so that nobody else writes to a stranger.
 */
export async function findMisjudgedNumbers(
  read: Reader,
  { customerId, channel, outcome, phoneUsed, messageId, occurredAt }: Contact,
): Promise<{ id: string; flaggedWrongNumberAt: number | null }[]> {
  const isWrong = outcome === 'wrong_number' && ['call', 'sms', 'whatsapp'].includes(channel);
  const isRight = phoneUsed !== null && reachedOutcomes.includes(outcome);
  if (!isWrong && !isRight) return [];
  // A call names its number. Whoever answers a message got the last one, maybe on a number that was corrected since. If
  // none is known, it is the customer's primary number.
  const lastMessage = sql`SELECT to_address FROM ${messages} WHERE customer_id = ${customerId} AND channel = ${channel}
    AND ${notDeleted()} AND status NOT IN ('queued', 'cancelled', 'failed') AND sent_at <= ${occurredAt}
    ORDER BY sent_at DESC LIMIT 1`;
  const number = sql`coalesce(${phoneUsed}, (SELECT to_address FROM ${messages} WHERE id = ${messageId}),
    (${lastMessage}), (SELECT primary_phone FROM ${customers} WHERE id = ${customerId}))`;
  // A device without a connection tells of a call later than colleagues of theirs. The last call decides.
  const isNews = isWrong
    ? sql`flagged_wrong_number_at IS NULL AND NOT EXISTS (SELECT 1 FROM ${caseContacts} later
        WHERE later.customer_id = ${customerId} AND later.phone_used = phone
          AND later.outcome IN ${reachedOutcomes} AND later.occurred_at > ${occurredAt})`
    : sql`flagged_wrong_number_at < ${occurredAt}`;
  const misjudged = await read.all(
    sql`SELECT id FROM ${customerPhones}
        WHERE customer_id = ${customerId} AND phone = ${number} AND ${notDeleted()} AND ${isNews}`,
    pick(customerPhones, 'id'),
  );
  return misjudged.map(({ id }) => ({ id, flaggedWrongNumberAt: isWrong ? occurredAt : null }));
}
