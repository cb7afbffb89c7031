import { reachedOutcomes } from '#core/codes/contacts.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { messages } from '#core/db/tables/messages.ts';

/** A condition on the messages `m`: a reminder that somebody has to send. Each repair has its own, and one text names them all. */
export const isWaitingReminder = sql`m.event = 'uncollected_reminder' AND m.status = 'queued' AND ${notDeleted('m')}`;

/**
 * A condition on waiting reminders `m` and their repairs `c`: the customer has not collected the device, has not heard of it
 * since in another way, and has a number that is theirs.
 */
export const isStillNews = sql`c.status = 'ready_for_pickup' AND ${notDeleted('c')} AND c.customer_id = m.customer_id
  AND NOT ${hasHeardSince(sql`m.created_at`)} AND EXISTS (SELECT 1 FROM ${customerPhones} p
    WHERE p.customer_id = m.customer_id AND ${notDeleted('p')} AND p.flagged_wrong_number_at IS NULL)`;

/**
 * A condition on the ready repairs `c`: since then their customer was written to about it, or somebody has spoken to them.
 * Calls about another of their repairs only count since `lastMerge`.
 */
export function hasHeardSince(time: Sql, lastMerge = time): Sql {
  return sql`(EXISTS (SELECT 1 FROM ${messages} told WHERE told.case_id = c.id AND ${notDeleted('told')}
      AND told.event IN ('ready_for_pickup', 'uncollected_reminder')
      AND told.status NOT IN ('queued', 'cancelled', 'failed') AND told.sent_at >= ${time})
    OR EXISTS (SELECT 1 FROM ${caseContacts} k WHERE k.customer_id = c.customer_id AND ${notDeleted('k')}
      AND k.context IN ('ready', 'uncollected') AND k.outcome IN ${reachedOutcomes} AND k.occurred_at >= ${time}
      AND (k.case_id = c.id OR (k.occurred_at >= ${lastMerge} AND ${isAboutAllForgotten()}))))`;
}

/**
 * A condition on the contacts `k` about another repair than `c`: somebody spoke to the customer with the reminder in front of
 * them, which names all repairs of a branch. Who only says that another device is ready now says nothing of `c`.
 */
function isAboutAllForgotten(): Sql {
  return sql`(k.message_id IS NULL AND EXISTS (SELECT 1 FROM ${messages} reminder
  JOIN ${cases} other ON other.id = reminder.case_id WHERE reminder.case_id = k.case_id
    AND reminder.event = 'uncollected_reminder' AND reminder.created_at BETWEEN other.ready_at AND k.occurred_at
    AND other.branch_id IS c.branch_id))`;
}

/** The waiting reminders for the customer of a repair, of those that `isSeen` lets through. */
export function waitingRemindersWith(read: Reader, caseId: string, isSeen?: Sql) {
  const theirs = sql`m.customer_id = (SELECT customer_id FROM ${cases} WHERE id = ${caseId})`;
  return read.all(
    sql`SELECT m.id, m.case_id FROM ${messages} m JOIN ${cases} c ON c.id = m.case_id
        WHERE ${every(theirs, isWaitingReminder, isStillNews, isSeen)}`,
    pick(messages, 'id', 'caseId'),
  );
}
