/*
 * Serves the support pages of a shop: contact details, its tickets, and opening, reading,
 * answering or closing one. The handlers take the shop from the signed-in member and pass it to
 * `readTicket` or `ticketsWhere`, which keeps other shops' tickets out of reach. Forms go through
 * `textIn` and `keepFiles` before a transaction writes the message. The status set here is what
 * `answerTickets` goes by: `open` and `waiting_platform` ask for an answer, `closed` does not.
 */
import { Hono } from 'hono';
import { ticketCategories } from '#core/codes/support.ts';
import { cleanedText } from '#core/data/cleaned-text.ts';
import { newId } from '#core/data/new-id.ts';
import { integer } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { insert, update } from '#core/db/write.ts';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import {
  attachmentLimits,
  isAttachable,
  MOST_BYTES,
  MOST_FILES,
  ticketIsClosed,
} from '#features/support/data/index.ts';
import type { Member } from '../accounts/member.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { nameOf } from '../files/file-addresses.ts';
import { invalid, Refusal } from '../http/refusal.ts';
import { supportMessages, supportTickets } from '../store/server-tables.ts';
import { supportContact } from './contact.ts';
import { addMessage, listedTickets, readTicket, type Ticket, ticketsWhere, wholeTicket } from './tickets.ts';

/** A shop's tickets with support. All members see all of them. */
export function supportCalls({ database, files, now }: ServerContext): Hono<MemberCall> {
  return new Hono<MemberCall>()
    .get('/support/contact', (c) => c.json({ data: supportContact }))
    .get('/support/tickets', async (c) => {
      const { tenantId } = c.get('member');
      const newest = await ticketsWhere(database, sql`tenant_id = ${tenantId}`);
      // The tickets are sorted by their last message, so the cut drops those that have been quiet
      // the longest.
      const asked = newest.slice(0, Number(c.req.query('limit') ?? 50));
      return c.json({ data: await listedTickets(database, asked) });
    })
    .post('/support/tickets', async (c) => {
      const member = c.get('member');
      const form = await c.req.formData();
      const subject = textIn(form, 'subject', 200);
      const body = textIn(form, 'body', 5000);
      const category = textIn(form, 'category', 50);
      if (!subject || !body) {
        // Both fields are checked before throwing, so a form without subject and text gets both
        // errors at once.
        throw invalid({ ...(!subject && { subject: fieldRequired }), ...(!body && { body: fieldRequired }) });
      }
      if (!ticketCategories.has(category))
        throw new Refusal(422, 'validation_failed', { detail: 'category' });
      // Comes after the checks of the texts and the category, so a form refused for those leaves
      // no files behind.
      const attachments = await keepFiles(member, form);
      const ticket = await database.transaction(async (tx) => {
        const { tenantId, userId } = member;
        // Numbers are counted within the shop: if its highest is 4, the new ticket gets 5. A shop
        // without tickets gives 0, so its first one is number 1.
        const last = await tx.first(
          sql`SELECT coalesce(max(number), 0) AS number FROM ${supportTickets} WHERE tenant_id = ${tenantId}`,
          { number: integer() },
        );
        const number = (last?.number ?? 0) + 1;
        const opened = { id: newId(now()), tenantId, number, subject, category, writtenAt: now() };
        await tx.run(insert(supportTickets, { ...opened, status: 'open' }));
        await addMessage(tx, opened.id, now(), { userId, body, attachments });
        return readTicket(tx, tenantId, opened.id);
      });
      return c.json(await wholeTicket(database, ticket), 201);
    })
    .get('/support/tickets/:id', async (c) => {
      const ticket = await readTicket(database, c.get('member').tenantId, c.req.param('id'));
      // Only answers that nobody has opened yet, so `readAt` keeps the first time. One member's
      // look counts for the whole shop.
      const unseen = sql`ticket_id = ${ticket.id} AND user_id IS NULL AND read_at IS NULL`;
      // Done before `wholeTicket` counts, so the ticket is returned with no unread answers.
      await database.run(update(supportMessages, { readAt: now() }, unseen));
      return c.json(await wholeTicket(database, ticket));
    })
    .post('/support/tickets/:id/messages', async (c) => {
      const member = c.get('member');
      const ticket = await readTicket(database, member.tenantId, c.req.param('id'));
      // Checked before the form is read, so no attachments are stored for a closed ticket.
      if (ticket.status === 'closed') throw invalid({ body: ticketIsClosed });
      const form = await c.req.formData();
      const body = textIn(form, 'body', 5000);
      const attachments = await keepFiles(member, form);
      // A reply may consist of files alone. When this throws, there were no attachments, so
      // nothing has been stored.
      if (!body && attachments.length === 0) throw invalid({ body: fieldRequired });
      await database.transaction(async (tx) => {
        await addMessage(tx, ticket.id, now(), { userId: member.userId, body, attachments });
        // Puts the ticket back among those that `answerTickets` looks for, also after an earlier
        // answer had set `waiting_tenant`.
        await tx.run(update(supportTickets, { status: 'waiting_platform' }, sql`id = ${ticket.id}`));
      });
      return c.body(null, 204);
    })
    .post('/support/tickets/:id/close', async (c) => {
      const ticket = await readTicket(database, c.get('member').tenantId, c.req.param('id'));
      await database.run(update(supportTickets, { status: 'closed' }, sql`id = ${ticket.id}`));
      // `ticket` was read before the update and still has the old status, so the new one is set in
      // a copy.
      return c.json(await wholeTicket(database, { ...ticket, status: 'closed' } satisfies Ticket));
    });

  /** Stores attachments for support. The app only shows their names. */
  async function keepFiles({ tenantId }: Member, form: FormData) {
    // Text sent under this field is dropped, which leaves only real files.
    const attached = form.getAll('attachments[]').filter((file) => file instanceof File);
    const isTaken = attached.every(({ name, size }) => isAttachable(name) && size <= MOST_BYTES);
    // Thrown before anything is written: one unsuitable file refuses them all. A form without
    // files passes and gives an empty list.
    if (!isTaken || attached.length > MOST_FILES) throw invalid({ attachments: attachmentLimits });
    return Promise.all(
      attached.map(async (file) => {
        const id = newId();
        // The stored name comes from the shop and a new id, so two attachments with the same name
        // do not overwrite each other.
        await files.write(nameOf({ tenantId, id }), new Uint8Array(await file.arrayBuffer()));
        return { id, name: file.name };
      }),
    );
  }
}

/**
 * Reads a text field of a form. A missing field, or a file in its place, gives an empty text,
 * which the callers judge themselves. The length is measured after cleaning and trimming, so
 * spaces around a subject of 200 characters do not count against it.
 */
function textIn(form: FormData, field: string, most: number): string {
  const value = form.get(field);
  // Forms send each line break as two characters, so it is turned back into one.
  const written = typeof value === 'string' ? cleanedText(value).trim() : '';
  if (written.length > most) throw new Refusal(422, 'validation_failed', { detail: field });
  return written;
}
