/*
 * Works like a mail-in desk run by a timer: each pass picks the tickets that wait for support,
 * adds a ready-made reply and notifies the staff who wrote. The ticket's status steers this,
 * because a reply sets `waiting_tenant` and so takes the ticket out of later passes until a member
 * writes again. A pass runs in one transaction, so if one ticket fails, no reply of that pass is
 * kept and the next pass tries them all again.
 */
import type { Writer } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { update } from '#core/db/write.ts';
import { languageCodeOf, textIn } from '#core/l10n/text.ts';
import { mayWork, staffWhere } from '../accounts/staff.ts';
import type { ServerContext } from '../context.ts';
import { notify } from '../notifications/notify.ts';
import { supportReplied, supportRepliedTo } from '../notifications/texts.ts';
import { supportMessages, supportTickets } from '../store/server-tables.ts';
import { firstAnswer, laterAnswer } from './texts.ts';
import { addMessage, type Ticket, ticketsWhere } from './tickets.ts';

/** How old a message must be before support answers, in milliseconds. */
const READING_TIME = 15_000;

/** Answers new messages to support as real staff would, and notifies their authors. */
export async function answerTickets({ database, now }: ServerContext): Promise<void> {
  // A message written at 100,000 is picked up from 115,000 on. Each new message moves
  // `written_at`, so the wait starts again.
  const waiting = sql`status IN ('open', 'waiting_platform') AND written_at <= ${now() - READING_TIME}`;
  await database.transaction(async (tx) => {
    for (const ticket of await ticketsWhere(tx, waiting)) await answer(tx, ticket, now());
  });
}

async function answer(tx: Writer, ticket: Ticket, now: number): Promise<void> {
  const { id, tenantId, number, subject, status } = ticket;
  // Messages from support have no `user_id`, so they add nobody here.
  const writers = await staffWhere(
    tx,
    sql`user.id IN (SELECT user_id FROM ${supportMessages} WHERE ticket_id = ${id})`,
  );
  // With several writers, the first one found sets the name and the language of the reply.
  const { name, locale } = writers[0]?.user ?? { name: '', locale: 'fr' };
  const t = textIn(languageCodeOf(locale));
  // `open` ends with the first reply from either side, so a ticket gets `firstAnswer` once at
  // most.
  const body = t(status === 'open' ? firstAnswer : laterAnswer, { name });
  const messageId = await addMessage(tx, id, now, { userId: null, body });
  // Without this, later passes would find the ticket again and keep answering it.
  await tx.run(update(supportTickets, { status: 'waiting_tenant' }, sql`id = ${id}`));
  const staff = writers.filter((writer) => mayWork(writer, now));
  // The message's id is the subject, and subjects are part of the key of notifications. So a
  // second answer to the same ticket is reported too.
  await notify({ tx, tenantId, now }, staff, {
    event: 'support_replied',
    subject: messageId,
    title: supportReplied,
    body: supportRepliedTo,
    values: { number, subject },
    link: { type: 'support_ticket', id },
  });
}

/** Answers tickets regularly. Call the returned function to end that: it waits for the work under way. */
export function startSupport(context: ServerContext): () => Promise<void> {
  // A failed pass is logged and ends normally, so the timer goes on and stopping does not fail
  // because of it.
  const work = () => answerTickets(context).catch(console.error);
  let running = work();
  const timer = setInterval(() => {
    running = work();
  }, 5_000);
  return () => {
    clearInterval(timer);
    return running;
  };
}
