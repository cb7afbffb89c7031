import { expect, it } from 'vitest';
import type { CaseStatus } from '#core/codes/cases.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { cases } from '#core/db/tables/cases.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { DAY } from '#core/time/durations.ts';
import { periodOf } from '#core/time/period.ts';
import { someReportViewer } from '../../testing/some-report-viewer.ts';
import { readRefusalsReopens } from './read-refusals-reopens.ts';

const now = Date.parse('2026-03-09T12:00:00Z');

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
    await db.run(someRow(caseStatusHistory, { id: toStatus, ...move }));
  }
  const quality = await readRefusalsReopens(db, someReportViewer({ now }), {
    period: periodOf('last7', now),
  });
  expect(quality?.total.quoteRefusals).toBe(refusals);
  expect(quality?.trend.length ?? 12).toBe(12);
});
