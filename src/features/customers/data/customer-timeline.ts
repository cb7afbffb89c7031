/*
 * Reads the history of a customer from two tables, the noted contacts and the messages, as one
 * list. A UNION ALL brings both to the same columns, `readPortion` orders and limits them, and
 * `shape` turns the rows into entries. What the member may see is a condition in each half, so
 * hidden rows are gone before the limit counts.
 */
import { shownReferenceIn } from '#core/codes/case-reference.ts';
import type { ContactChannel, ContactOutcome, MessageEvent } from '#core/codes/contacts.ts';
import { boolean, nullable, string, timestamp, uuid } from '#core/db/column.ts';
import { inBranchesOf, liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import { cycleAt } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import { nothing, type Portion, readPortion } from '#core/db/portion.ts';
import { every, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { messages } from '#core/db/tables/messages.ts';
import { users } from '#core/db/tables/users.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';

export type MessageStatus = NonNullable<Row<typeof messages>['status']>;

/** A call, a visit or a message between the shop and a customer. */
export interface CustomerTimelineEntry {
  readonly id: string;
  readonly isMessage: boolean;
  /**
   * For a message the time of sending, or that of its creation if it has none.
   */
  readonly at: number;
  readonly channel: ContactChannel;
  readonly outcome: ContactOutcome | null;
  readonly event: MessageEvent | null | undefined;
  /** Whether a message was sent, delivered or read. Null for other contacts. */
  readonly status: MessageStatus | null;
  /**
   * For a message, its text.
   */
  readonly note: string | null;
  readonly caseId: string | null;
  readonly caseReference: string | null;
  readonly userName: string | null;
}

/**
 * Has to fit the columns of both halves of the union. `outcome` and `status` are made nullable
 * here because each is NULL in the half that does not have it.
 */
const shape = {
  id: uuid(),
  isMessage: boolean(),
  at: timestamp(),
  channel: caseContacts.columns.channel,
  outcome: { ...caseContacts.columns.outcome, nullable: true },
  event: messages.columns.event,
  status: { ...messages.columns.status, nullable: true },
  note: nullable(string()),
  caseId: nullable(uuid()),
  caseReference: nullable(string()),
  userName: nullable(string()),
};

export const customerTimelineProvider = shopQueryBy('customerTimeline', nothing, readCustomerTimeline);

/**
 * The contacts and messages of a customer, newest first, without those about repairs that the member may not see. A
 * message that was also noted as a contact is listed once, and so is a reminder of several repairs, which each have it.
 */
export function readCustomerTimeline(
  read: Reader,
  { userId, seesRepairs, ...shop }: Viewer,
  { customerId, limit }: { customerId: string; limit: number },
): Promise<Portion<CustomerTimelineEntry>> {
  const { tenantId } = shop;
  // Both conditions speak of the repair as `c`, so every query that uses `isSeen` has to join
  // `cases` under that name.
  const isTheirs = sql`c.technician_id = ${userId}`;
  const inTheirBranches = inBranchesOf(shop, 'c');
  // As `visibleTo` has it, and what belongs to no repair.
  const isSeen = every(
    seesRepairs === 'own'
      ? sql`(case_id IS NULL OR ${isTheirs})`
      : inTheirBranches && sql`(${inTheirBranches} OR ${isTheirs})`,
  );
  // Without `IS NOT NULL`, one contact that has no message would put a NULL in the list, `NOT IN`
  // would then never be true, and all messages would vanish.
  const noted = sql`SELECT message_id FROM ${caseContacts}
    WHERE customer_id = ${customerId} AND ${liveRowsOf(tenantId)} AND message_id IS NOT NULL`;
  // True for a reminder if an equal one with a smaller id exists, so the smallest id is the one
  // listed. `isSeen` belongs inside: otherwise a copy about a hidden repair would suppress the one
  // that the member may see. Reminders without a time of sending equal none and all stay.
  const withAnother = sql`m.event = 'uncollected_reminder' AND EXISTS (SELECT 1 FROM ${messages} same
    LEFT JOIN ${cases} c ON c.id = same.case_id
    WHERE same.customer_id = m.customer_id AND same.event = m.event AND same.body = m.body
      AND same.sent_at = m.sent_at AND same.id < m.id AND ${notDeleted('same')} AND ${isSeen})`;
  // The first half names the columns for both, so the second must keep their order. Messages that
  // are still queued or were cancelled are left out, as they never reached the customer.
  const all = sql`SELECT 0 AS is_message, k.id AS id, k.occurred_at AS at, k.channel, k.outcome, NULL AS event, NULL AS status,
          k.note, k.case_id, ${shownReferenceIn(cycleAt(sql`k.occurred_at`))} AS case_reference, u.name AS user_name
        FROM ${caseContacts} k LEFT JOIN ${cases} c ON c.id = k.case_id LEFT JOIN ${users} u ON u.id = k.user_id
        WHERE k.customer_id = ${customerId} AND ${liveRowsOf(tenantId, 'k')} AND ${isSeen}
        UNION ALL
        SELECT 1, m.id, COALESCE(m.sent_at, m.created_at), m.channel, NULL, m.event, m.status,
          m.body, m.case_id, ${shownReferenceIn(cycleAt(sql`m.created_at`))}, u.name
        FROM ${messages} m LEFT JOIN ${cases} c ON c.id = m.case_id LEFT JOIN ${users} u ON u.id = m.user_id
        WHERE m.customer_id = ${customerId} AND m.tenant_id = ${tenantId} AND ${notDeleted('m')}
          AND m.status NOT IN ('queued', 'cancelled') AND m.id NOT IN (${noted}) AND ${isSeen}
          AND NOT (${withAnother})`;
  // The id decides between entries of the same time, so their order stays the same from one
  // reading to the next.
  return readPortion(read, { all, by: sql`at DESC, id DESC`, limit }, (first) => read.all(first, shape));
}
