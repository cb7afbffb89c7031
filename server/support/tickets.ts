/*
 * Reads and writes support tickets for the calls of the app and for `answerTickets`, and shapes
 * them into what the app receives. A message without a user comes from support, and both the
 * unread counts and the author types rest on that. `addMessage` leaves the status alone, so its
 * callers set it themselves, in the same transaction.
 */
import { readList } from '#core/data/json.ts';
import { objectOf, textOf } from '#core/data/json-values.ts';
import { newId } from '#core/data/new-id.ts';
import { integer, nullable, string, uuid } from '#core/db/column.ts';
import type { Reader, Writer } from '#core/db/database.ts';
import { columnsOf, type Sql, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { users } from '#core/db/tables/users.ts';
import { insert, update } from '#core/db/write.ts';
import { Refusal } from '../http/refusal.ts';
import { supportMessages, supportTickets } from '../store/server-tables.ts';

export type Ticket = Row<typeof supportTickets>;

interface NewMessage {
  /** Null for messages from support. */
  readonly userId: string | null;
  readonly body: string;
  readonly attachments?: readonly { readonly id: string; readonly name: string }[];
}

/**
 * Finds a ticket by shop and id together. A ticket of another shop is refused with the same 404 as
 * one that does not exist.
 */
export async function readTicket(read: Reader, tenantId: string, id: string): Promise<Ticket> {
  const [ticket] = await ticketsWhere(read, sql`tenant_id = ${tenantId} AND id = ${id}`);
  if (!ticket) throw new Refusal(404, 'not_found');
  return ticket;
}

/** Tickets, those with the latest messages first. */
export function ticketsWhere(read: Reader, condition: Sql): Promise<Ticket[]> {
  // The id decides between tickets written at the same moment, so their order stays the same from
  // one request to the next.
  return read.all(
    sql`SELECT * FROM ${supportTickets} WHERE ${condition} ORDER BY written_at DESC, id DESC`,
    supportTickets,
  );
}

/** Returns the id of the message. */
export async function addMessage(
  tx: Writer,
  ticketId: string,
  now: number,
  { attachments = [], ...message }: NewMessage,
): Promise<string> {
  // Made from the time of the message, because `wholeTicket` sorts the conversation by id.
  const id = newId(now);
  await tx.run(
    insert(supportMessages, { ...message, id, ticketId, attachments: JSON.stringify(attachments) }),
  );
  // Moves the ticket to the top of the list and restarts the wait before support answers.
  await tx.run(update(supportTickets, { writtenAt: now }, sql`id = ${ticketId}`));
  return id;
}

/** Tickets as the app's list shows them, with the number of unread answers. */
export async function listedTickets(read: Reader, tickets: readonly Ticket[]) {
  // Counts for all tickets in one query. A ticket without unread answers gets no row here, so the
  // map below has no entry for it and its count becomes 0.
  const unread = await read.all(
    sql`SELECT ticket_id, count(*) AS count FROM ${supportMessages}
        WHERE ticket_id IN ${tickets.map(({ id }) => id)} AND user_id IS NULL AND read_at IS NULL
        GROUP BY ticket_id`,
    { ticketId: uuid(), count: integer() },
  );
  const counts = new Map(unread.map(({ ticketId, count }) => [ticketId, count]));
  return tickets.map(({ id, number, subject, category, status }) => ({
    id,
    number,
    subject,
    category,
    status,
    unread_count: counts.get(id) ?? 0,
  }));
}

/** A ticket with all of its messages. */
export async function wholeTicket(read: Reader, ticket: Ticket) {
  const [listed] = await listedTickets(read, [ticket]);
  // The left join keeps messages from support, which have no user to join. Their author is null.
  const messages = await read.all(
    sql`SELECT ${columnsOf(supportMessages, 'message')}, author.name AS author
        FROM ${supportMessages} message LEFT JOIN ${users} author ON author.id = message.user_id
        WHERE message.ticket_id = ${ticket.id} ORDER BY message.id`,
    { message: supportMessages, author: nullable(string()) },
  );
  // `attachments` is stored as JSON text. Only the names are passed on, and the ids of the stored
  // files stay on the server.
  return {
    ...listed,
    messages: messages.map(({ message: { id, userId, body, attachments }, author }) => ({
      id,
      author_type: userId ? 'tenant_user' : 'platform_admin',
      author_name: author,
      body,
      attachments: readList(attachments, (file) => ({ name: textOf(objectOf(file).name) ?? '' })),
    })),
  };
}
