/*
 * Checks the rates against a test database, from stored rows to the finished figures. The first
 * test covers which answer to a quote counts, and the second which reopenings count. Both use a
 * fixed time and the last seven days, so an event's age alone decides whether it is in the period.
 */
import { expect, it } from 'vitest';
import type { CancelReason, CaseStatus } from '#core/codes/cases.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { cases } from '#core/db/tables/cases.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { DAY } from '#core/time/durations.ts';
import { periodOf } from '#core/time/period.ts';
import { someReportViewer } from '../../testing/some-report-viewer.ts';
import { readTechnicians } from '../technicians/read-technicians.ts';
import { readRefusalsReopens } from './read-refusals-reopens.ts';

const now = Date.parse('2026-03-09T12:00:00Z');

// Each answer is given with its age in days. The last value is the expected refusal rate in basis
// points: null if no first answer lies in the period, and undefined if there are no events at all.
it.each<[string, [CaseStatus, number][], number | null | undefined]>([
  [
    'accepted, then refused',
    [
      ['quote_accepted', 2],
      ['quote_refused', 1],
    ],
    0,
  ],
  [
    'refused, then accepted',
    [
      ['quote_refused', 2],
      ['quote_accepted', 1],
    ],
    10_000,
  ],
  [
    'answered before the period, and again in it',
    [
      ['quote_accepted', 20],
      ['quote_refused', 1],
    ],
    null,
  ],
  ['not answered', [['pending', 2]], undefined],
])('counts the first answer to an offer: %s', async (_, answers, refusals) => {
  const db = testDatabase();
  await db.run(someRow(cases, { id: 'c', customerId: 'a' }));
  await db.run(someRow(caseCycles, { id: 'y', caseId: 'c', number: 1 }));
  for (const [toStatus, daysAgo] of answers) {
    const move = { caseId: 'c', caseCycleId: 'y', toStatus, occurredAt: now - daysAgo * DAY };
    // The status can serve as the id because no example uses the same one twice.
    await db.run(someRow(caseStatusHistory, { id: toStatus, ...move }));
  }
  // The answer from 20 days ago lies outside these seven days but within the trend. The result is
  // therefore defined, although its rate is null.
  const quality = await readRefusalsReopens(db, someReportViewer({ now }), {
    period: periodOf('last7', now),
  });
  expect(quality?.total.quoteRefusals).toBe(refusals);
  // The trend has twelve months even if most are empty. The fallback lets the example without any
  // figures pass.
  expect(quality?.trend.length ?? 12).toBe(12);
});

it.each<[CancelReason, number]>([
  ['created_by_mistake', 0],
  ['customer_withdrew', 10_000],
])(
  'counts a return that was cancelled only if the device had come back: %s',
  async (cancelReason, reopens) => {
    const db = testDatabase();
    const cancelled = { closedAt: now, outcome: 'cancelled' } as const;
    await db.run(someRow(cases, { id: 'c', customerId: 'a', currentCycle: 2, cancelReason, ...cancelled }));
    // The one delivery in the period, which the rate is relative to. Without it, the rate would be
    // null instead of 0 or 10,000.
    const delivered = { openedAt: now - 2 * DAY, closedAt: now - DAY, outcome: 'delivered' } as const;
    await db.run(someRow(caseCycles, { id: 'first', caseId: 'c', number: 1, ...delivered }));
    const back = { number: 2, openedAt: now, reason: 'repair_failed' } as const;
    // The second cycle is cancelled in both examples. Only `cancelReason` on the case differs, so
    // it alone decides whether the reopening counts.
    await db.run(someRow(caseCycles, { id: 'second', caseId: 'c', ...back, ...cancelled }));
    const viewer = someReportViewer({ now });
    const filters = { period: periodOf('last7', now) };
    expect((await readRefusalsReopens(db, viewer, filters))?.total.reopens).toBe(reopens);
    // The technicians' report has its own reopening rate, which must follow the same rule and
    // agree with this one.
    const { technicians } = await readTechnicians(db, viewer, filters);
    expect(technicians.map(({ reopenRate }) => reopenRate)).toEqual([reopens]);
  },
);
