/*
 * Runs `wasTold` and `findReadyMessage` against a test database, to settle which messages and
 * calls count as having told the customer. The times are small numbers, so that each case turns on
 * whether a contact comes before or after the moment when the news became true.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { messages } from '#core/db/tables/messages.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { findReadyMessage, wasTold } from './was-told.ts';

let db: Database;
beforeEach(() => {
  db = testDatabase();
});

/** A repair that was finished at the time 10 and ready at 20. */
const ready = () =>
  db.run(someRow(cases, { id: 'c', status: 'ready_for_pickup', completedAt: 10, statusChangedAt: 20 }));
/**
 * Status and time of sending are left to the tests, because they decide whether the message
 * counts.
 */
const message = {
  id: 'm',
  caseId: 'c',
  event: 'ready_for_pickup',
  channel: 'sms',
  transport: 'copy',
} as const;
const contact = { id: 'k', caseId: 'c', channel: 'call', context: 'ready' } as const;

// Messages count from 10, the earlier of the two times of the repair, so 15 is late enough and 5
// is not. Calls are held against the later time, 20, and one at exactly 20 still counts.
it.each([
  [
    'a message while it was being marked ready',
    someRow(messages, { ...message, status: 'sent', sentAt: 15 }),
    true,
  ],
  ['a message of an earlier time', someRow(messages, { ...message, status: 'sent', sentAt: 5 }), false],
  ['a message that failed', someRow(messages, { ...message, status: 'failed', sentAt: 15 }), false],
  ['a call that they took', someRow(caseContacts, { ...contact, outcome: 'reached', occurredAt: 20 }), true],
  [
    'a call that nobody took',
    someRow(caseContacts, { ...contact, outcome: 'no_answer', occurredAt: 20 }),
    false,
  ],
])(
  'knows whether a customer can have heard that their device is ready, after %s',
  async (_, row, expected) => {
    await ready();
    await db.run(row);
    expect(await wasTold(db, 'c', 'ready_for_pickup')).toBe(expected);
    // A contact about a ready device must not pass for one about a quote.
    expect(await wasTold(db, 'c', 'quote_ready')).toBe(false);
  },
);

it('has nobody told of a sample', async () => {
  // No message or call is stored here: being a sample is enough to count as told, so that no
  // message is offered.
  await db.run(someRow(cases, { id: 'c', isDemo: true }));
  expect(await wasTold(db, 'c', 'case_received')).toBe(true);
});

it('finds the message that counts as the contact once it has left', async () => {
  await ready();
  // A queued message is enough for `wasTold`, but not for `findReadyMessage`, which only accepts
  // one that has left. That is why the first search finds nothing and the second finds `n`.
  await db.run(someRow(messages, { ...message, status: 'queued', sentAt: null, createdAt: 20 }));
  expect(await findReadyMessage(db, 'c')).toBeUndefined();
  await db.run(someRow(messages, { ...message, id: 'n', status: 'opened_on_device', sentAt: 20 }));
  expect(await findReadyMessage(db, 'c')).toEqual({ id: 'n', channel: 'sms' });
});

it('offers a new price, and each device that cannot be mended, though the customer was written to before', async () => {
  const device = { caseId: 'c', cycle: 1, itemIndex: 1, decision: 'not_repairable' } as const;
  const sent = { ...message, status: 'sent', sentAt: 15 } as const;
  // The price dates from 10 and the decision from 12, so the messages sent at 15 cover both.
  await db.batch([
    someRow(cases, { id: 'c', status: 'inspected', statusChangedAt: 10 }),
    someRow(messages, { ...sent, id: 'price', event: 'quote_ready' }),
    someRow(messages, { ...sent, id: 'lost', event: 'not_repairable' }),
    someRow(caseItems, { ...device, id: 'a', decisionAt: 12 }),
    someRow(quoteVersions, { id: 'v', caseId: 'c', createdAt: 10, version: 1, amount: 22_500 }),
  ]);
  const news = ['quote_ready', 'not_repairable'] as const;
  const told = () => Promise.all(news.map((event) => wasTold(db, 'c', event)));
  expect(await told()).toEqual([true, true]);
  // A second version and a second device, both at 20, move the two times past 15. The old messages
  // then no longer count, although they are still there.
  await db.batch([
    someRow(caseItems, { ...device, id: 'b', decisionAt: 20 }),
    someRow(quoteVersions, { id: 'w', caseId: 'c', createdAt: 20, version: 2, amount: 27_500 }),
  ]);
  expect(await told()).toEqual([false, false]);
});
