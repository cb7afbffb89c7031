/*
 * Runs the support calls through the app's own API client against a test shop, with
 * `answerTickets` called by hand instead of by its timer. The first test follows one ticket from
 * opening to closing, the second loses answers on the way, and the third checks the limits and the
 * separation of shops. The steps within a test build on each other, so ticket numbers and message
 * counts depend on their order.
 */
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { update } from '#core/db/write.ts';
import { MadeAfterAll } from '#core/sync/made-after-all.ts';
import { notificationListProvider } from '#features/notifications/data/notification-list.ts';
import { MOST_BYTES } from '#features/support/data/attachment-rules.ts';
import {
  supportApiProvider,
  supportTicketProvider,
  supportTicketsProvider,
} from '#features/support/data/support-api.ts';
import { supportTickets } from '../store/server-tables.ts';
import { minute, testShop } from '../testing/test-shop.ts';
import { answerTickets } from './answer-tickets.ts';

/**
 * The bytes are all zero, because the rules for attachments look only at name and size.
 */
const file = (name: string, size = 3) => new File([new Uint8Array(size)], name);
/**
 * The spaces around the subject are there to be trimmed: the first test expects `Ticket vide`.
 */
const printing = { subject: ' Ticket vide ', category: 'printing', body: "Rien ne s'imprime." } as const;

it('opens a ticket once, answers it, tells who wrote it, and takes no reply once it is closed', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'cashier');
  const api = counter.read(supportApiProvider);
  const attachments = [file('écran.png'), file('reçu.pdf', MOST_BYTES)];
  // Both calls share this key. That is how the second gets the first answer instead of opening
  // another ticket.
  const key = newId();
  const sent = await api.createTicket(key, { ...printing, attachments });
  // Repeated, because the answer got lost.
  expect(await api.createTicket(key, { ...printing, attachments })).toEqual(sent);
  expect(sent).toMatchObject({ number: 1, subject: 'Ticket vide', status: 'open', unreadCount: 0 });
  expect(sent.messages).toMatchObject([
    { isFromSupport: false, author: 'Nadia Saïdi', attachments: ['écran.png', 'reçu.pdf'] },
  ]);

  // No time has passed since the ticket was written, so it is younger than the 15 seconds support
  // waits and stays open.
  await answerTickets(shop.context);
  expect(await counter.load(supportTicketsProvider)).toMatchObject([{ status: 'open' }]);
  shop.pass(minute);
  await answerTickets(shop.context);
  // The second pass must find nothing to do. A second answer would make `unreadCount` 2.
  await answerTickets(shop.context);
  expect(await counter.load(supportTicketsProvider)).toMatchObject([
    { number: 1, status: 'waiting_tenant', unreadCount: 1 },
  ]);
  const told = await counter.load(notificationListProvider(false));
  expect(told).toMatchObject({ notifications: [{ link: { type: 'support_ticket', id: sent.id } }] });

  const ticket = () => counter.load(supportTicketProvider(sent.id));
  // Loading the ticket also marks the answer as read, so the list below counts 0.
  expect((await ticket())?.messages.map(({ isFromSupport }) => isFromSupport)).toEqual([false, true]);
  expect(await counter.load(supportTicketsProvider)).toMatchObject([{ unreadCount: 0 }]);
  // The longest text that the form allows.
  const body = `${'a'.repeat(2500)}\n${'b'.repeat(2499)}`;
  // The text has 2500 + 1 + 2499 = 5000 characters. If the line break still counted as two, it
  // would have 5001 and be refused.
  await api.replyToTicket(newId(), sent.id, { body, attachments: [file('photo.webp')] });
  expect(await ticket()).toMatchObject({ status: 'waiting_platform' });
  await api.closeTicket(sent.id);
  await expect(api.replyToTicket(newId(), sent.id, { body: 'Encore', attachments: [] })).rejects.toThrow(
    'validation_failed',
  );
  // The reply is now old enough to be answered, so only the closed status holds support back. The
  // three messages are the first one, its answer and the reply.
  shop.pass(minute);
  await answerTickets(shop.context);
  expect(await ticket()).toMatchObject({ status: 'closed', messages: { length: 3 } });
});

it('has a ticket once whose answer was lost, whatever its author does then', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'cashier');
  const api = counter.read(supportApiProvider);
  // Each call makes a new key, so a repeated ticket cannot be recognized by its key here.
  const send = (body: string) => api.createTicket(newId(), { ...printing, body, attachments: [] });
  const count = async () => (await api.listTickets()).length;

  await shop.withoutAnswers(() => send('Rien ne sort.'));
  // The page was closed, and the same is written on a new one.
  expect(await send('Rien ne sort.')).toMatchObject({ number: 1 });
  expect(await count()).toBe(1);

  await shop.withoutAnswers(() => send('Toujours rien.'));
  // The text differs from the one whose answer was lost, so this is not the same ticket sent
  // again. The sender is told that the earlier one was made after all.
  await expect(send('Toujours rien, même en USB.')).rejects.toThrow(MadeAfterAll);
  // The first ticket and the one whose answer was lost. The rejected call added none.
  expect(await count()).toBe(2);
  // Once the sender has been told, the same text goes through as a ticket of its own.
  expect(await send('Toujours rien, même en USB.')).toMatchObject({ number: 3 });
});

it('takes no more than it says, and shows a ticket to its own shop alone', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'cashier');
  const api = counter.read(supportApiProvider);
  // One byte too many, a kind of file that is not accepted, and one file too many. All three get
  // the same message, which names the limits.
  for (const attachments of [
    [file('a.png', MOST_BYTES + 1)],
    [file('a.exe')],
    ['a.png', 'b.png', 'c.png', 'd.png'].map((name) => file(name)),
  ]) {
    await expect(api.createTicket(newId(), { ...printing, attachments })).rejects.toMatchObject({
      kind: 'validation',
      body: { errors: { attachments: [{ message: expect.stringContaining('3 fichiers') }] } },
    });
  }
  // The attachments are refused before the ticket is written, so no attempt leaves one behind.
  expect(await counter.load(supportTicketsProvider)).toEqual([]);

  const { id } = await api.createTicket(newId(), { ...printing, attachments: [] });
  // Gives the ticket to another shop. Its id still exists, so only the check of the shop can make
  // the calls below fail.
  await shop.context.database.run(update(supportTickets, { tenantId: newId() }, sql`id = ${id}`));
  await expect(api.getTicket(id)).rejects.toMatchObject({ kind: 'notFound' });
  await expect(api.closeTicket(id)).rejects.toMatchObject({ kind: 'notFound' });
});
