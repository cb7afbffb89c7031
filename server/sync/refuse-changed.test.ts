/*
 * Two devices, the counter and the bench, change the same row apart from each other and then sync,
 * and the tests check which change stands. The table of cases gives a starting row, the earlier
 * work, the later work and the values that must survive the meeting. The counter's work reaches
 * the server first, so the refusal lands at the bench, which may then insist with a retry. Two
 * separate tests cover the same decision made twice and a correction to an expense that was
 * already taken out.
 */
import { expect, it } from 'vitest';
import type { SyncedTable } from '#core/db/table.ts';
import { customers } from '#core/db/tables/customers.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { messages } from '#core/db/tables/messages.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { defaultZone } from '#core/time/zone.ts';
import {
  changeExpense,
  recordExpense,
  voidExpense,
} from '#features/cash-register/data/expenses/record-expense.ts';
import { setFlags } from '#features/customers/data/customer-flags.ts';
import { cancelWaiting, markOpened } from '#features/messages/data/record-message.ts';
import { answerQuote, cancelQuote } from '#features/quotes/data/write/move-quote.ts';
import { openCounter } from '../testing/open-counter.ts';

const id = '01890000-0000-7000-8000-000000000001';
/**
 * This lies before the `validUntil` of the quote, so the quote is still open when it is accepted.
 */
const today = '2026-01-01';
const sent = { status: 'sent', number: 'DEV-1', validUntil: '2026-02-01', issuedAt: 1, currency: 'DZD' };
const channel = 'sms';
const waiting = {
  status: 'queued',
  body: 'Prêt',
  channel,
  transport: 'copy',
  toAddress: '1',
  customerId: id,
  locale: 'fr',
};
const yes = { quoteId: id, isAccepted: true, channel: 'call', today } as const;
const by = { transport: 'copy', channel: 'sms', to: '+213555000009', body: 'Prêt', offline: true } as const;
/**
 * `seen` says that no reason stood there when the author decided. Once a different reason is
 * stored, that no longer holds.
 */
const blacklist = (reason: string) => (tx: SyncTransaction) =>
  setFlags(tx, id, { blacklist: { reason }, seen: { blacklistReason: null } });

// A message that was sent can never be cancelled.
const isFinal = (table: SyncedTable) => table === messages;

type Work = (tx: SyncTransaction) => Promise<unknown>;

it.each<[string, SyncedTable, object, Work, Work, object]>([
  [
    'cancels no quote that was just accepted',
    quotes,
    sent,
    (tx) => answerQuote(tx, yes),
    (tx) => cancelQuote(tx, { quoteId: id, reason: 'Erreur', seen: { status: 'sent' } }),
    { status: 'accepted' },
  ],
  [
    'removes no message that was just sent',
    messages,
    waiting,
    (tx) => markOpened(tx, { ...by, ids: [id] }),
    (tx) => cancelWaiting(tx, [id]),
    { status: 'opened_on_device' },
  ],
  [
    'keeps why somebody is on the blacklist',
    customers,
    { name: 'Amel' },
    blacklist('Faux billets'),
    blacklist('En retard'),
    { blacklistReason: 'Faux billets' },
  ],
  [
    'takes out no expense whose amount was corrected',
    expenses,
    { category: 'other', method: 'card_tpe', amount: 50_000, currency: 'DZD', spentAt: 1 },
    (tx) => changeExpense(tx, id, { amount: 5000 }, defaultZone),
    (tx) => voidExpense(tx, { id, reason: 'Erreur', seen: { amount: 50_000 } }),
    { amount: 5000, voidedAt: null },
  ],
])(
  '%s, but where its author has seen that and it still can be',
  async (_, table, row, first, later, expected) => {
    const counter = await openCounter();
    const bench = counter.beside('karim');
    await counter.stock((shop) => shop.create(table, { id, ...row } as never));
    // The counter syncs again at the end to fetch what the server took from the bench.
    const meet = async () => {
      for (const { device } of [counter, bench, counter]) await device.sync('good');
    };
    await meet();
    await counter.device.writer.transaction(first);
    // No sync happens between the two works, so the bench decides on the row as it was stocked.
    await bench.device.writer.transaction(later);
    await meet();
    expect(await bench.refusal()).toBe('version_conflict');
    for (const { read } of [counter, bench]) expect(await read(table, id)).toMatchObject(expected);
    const isSettled = await bench.device.settle((await bench.device.refused())[0]!, 'retry');
    // Quote, customer and expense must accept the retry, while the message must refuse it, since
    // it has already gone out.
    expect(isSettled).toBe(!isFinal(table));
    await meet();
    // A successful retry puts the later decision in force, so the values that survived the first
    // meeting must be gone.
    if (isSettled) expect(await counter.read(table, id)).not.toMatchObject(expected);
  },
);

it('asks nothing of who did the same as a colleague', async () => {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  await counter.stock((shop) => shop.create(customers, { id, name: 'Amel' } as never));
  await bench.device.sync('good');
  await counter.act(blacklist('Faux billets'));
  await bench.act(blacklist('Faux billets'));
  // The bench saw null and the row now holds a reason, but it is the very reason that the bench
  // gives, so there is nothing to decide between.
  expect(await bench.refusal()).toBeUndefined();
  await bench.act(blacklist('Faux billets'));
});

it('tells whoever corrects an expense that a colleague has taken out', async () => {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  const spent = {
    id,
    category: 'other',
    method: 'card_tpe',
    amount: 500,
    currency: 'DZD',
    note: '',
  } as const;
  await counter.act((tx) => recordExpense(tx, spent));
  await bench.device.sync('good');
  await counter.act((tx) => voidExpense(tx, { id, reason: 'Doublon' }));
  // The bench last synced before the expense was taken out, so its own copy still allows the
  // correction.
  await bench.act((tx) => changeExpense(tx, id, { amount: 300 }, defaultZone));
  expect(await bench.refusal()).toBe('expense_locked');
});
