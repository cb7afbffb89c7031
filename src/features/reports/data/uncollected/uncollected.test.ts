/*
 * Runs readUncollected against a fresh test database for each case. The first test checks which
 * repairs are listed at all, the second what is told about one that is: its waiting days, contacts
 * and reminders in the current cycle, and amounts only for those with the right to see them.
 */
import { expect, it } from 'vitest';
import type { PartialRow } from '#core/db/table.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { messages } from '#core/db/tables/messages.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { withoutSample } from '#core/db/without-sample.ts';
import { DAY } from '#core/time/durations.ts';
import { periodOf } from '#core/time/period.ts';
import { someReportViewer } from '../../testing/some-report-viewer.ts';
import { readUncollected } from './read-uncollected.ts';

const now = Date.parse('2026-03-09T12:00:00Z');
const owner = someReportViewer({ now });
const filters = { period: periodOf('last30', now) };

// No minDays is given, so the shop's setting decides, here 7 days. It is exact to the moment: one
// minute less is not enough.
it.each<[string, PartialRow<typeof cases>, number]>([
  ['a week to the minute', { readyAt: now - 7 * DAY }, 1],
  ['a minute less', { readyAt: now - 7 * DAY + 60_000 }, 0],
  ['fetched', { status: 'delivered' }, 0],
  ['tried out by a new shop', { isDemo: true }, 0],
])('tells of a repair that has waited: %s', async (_, values, count) => {
  const db = testDatabase();
  // This repair would be listed as it stands. Each row above changes one thing about it.
  const waiting = { status: 'ready_for_pickup', readyAt: now - 20 * DAY, balance: 500 } as const;
  await db.run(someRow(cases, { id: 'c', ...waiting, ...values }));
  expect(await readUncollected(withoutSample(db), owner, filters)).toHaveLength(count);
});

it('says who was told, and what they owe to those alone who may know', async () => {
  const db = testDatabase();
  // This is a minute short of 20 full days, yet 20 calendar days: ready on 17 February, read on 9
  // March.
  const waiting = { status: 'ready_for_pickup', readyAt: now - 20 * DAY + 60_000, balance: 500 } as const;
  // What was said on the first visit does not count.
  const back = { reference: 'MNT-1', currentCycle: 2, currentCycleId: 'back' };
  await db.run(someRow(cases, { id: 'c', ...waiting, ...back }));
  // The current cycle opens at 3, so what happened at 1 and 2 belongs to the visit before. The
  // call at 3 itself still counts.
  await db.run(someRow(caseCycles, { id: 'back', caseId: 'c', number: 2, openedAt: 3 }));
  for (const occurredAt of [2, 3, 1]) {
    const call = { caseId: 'c', channel: 'call', outcome: 'reached' } as const;
    await db.run(someRow(caseContacts, { id: `k${occurredAt}`, ...call, occurredAt }));
  }
  const reminder = { event: 'uncollected_reminder', channel: 'sms', transport: 'gateway_sms' } as const;
  // Of these, only sent and opened_on_device count, which gives the 2 reminders expected below.
  for (const status of ['sent', 'opened_on_device', 'failed', 'cancelled', 'queued'] as const) {
    await db.run(someRow(messages, { id: status, caseId: 'c', ...reminder, status, createdAt: 4 }));
  }
  await db.run(someRow(messages, { id: 'before', caseId: 'c', ...reminder, status: 'sent', createdAt: 2 }));
  const [repair] = await readUncollected(db, owner, filters);
  expect(repair).toMatchObject({
    reference: 'MNT-1-R1',
    customer: null,
    // The reminder says the same, whatever the hour.
    daysWaiting: 20,
    lastContactAt: 3,
    reminders: 2,
    balance: 500,
    storageFee: 0,
  });
  // With neither payments.view nor reports.financial, both amounts are undefined rather than 0,
  // which would read as nothing owed.
  const [seen] = await readUncollected(db, { ...owner, may: new Set(['reports.view']) }, filters);
  expect([seen?.balance, seen?.storageFee]).toEqual([undefined, undefined]);
  // Whoever asks for 20 days finds it, too.
  const askedFor = (minDays: number) => readUncollected(db, owner, { ...filters, minDays });
  // minDays goes by calendar days, as daysWaiting does, so 20 finds the repair despite the missing
  // minute and 21 does not.
  expect([await askedFor(20), await askedFor(21)]).toMatchObject([[{ daysWaiting: 20 }], []]);
});
