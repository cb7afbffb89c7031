/*
 * Stores one delivered device with an agreed and a final price, and checks the gap, its percentage
 * and whether it exceeds what the shop allows.
 */
import { expect, it } from 'vitest';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { periodOf } from '#core/time/period.ts';
import { someReportViewer } from '../../testing/some-report-viewer.ts';
import { readPriceGap } from './read-price-gap.ts';

const now = Date.parse('2026-03-09T12:00:00Z');

// The shop's settings are left at their default, which lets 10 % pass. A gap of exactly 1,000 on
// 10,000 is within it, and 1,001 is over, although both show as 1,000 after rounding to a tenth of
// a percent. A price of 0 has no percentage, and null leaves the device out.
it.each([
  ['as much more as the shop lets pass', 10_000, 11_000, [1_000, 1_000, false]],
  ['a centime more than that', 10_000, 11_001, [1_001, 1_000, true]],
  ['less', 3_000, 2_000, [-1_000, -3_330, false]],
  ['agreed to be free', 0, 5_000, [5_000, null, false]],
  ['never agreed', null, 5_000, undefined],
])('tells a price that became %s', async (_, agreedPrice, actualPrice, expected) => {
  const db = testDatabase();
  await db.run(someRow(cases, { id: 'c', customerId: 'a' }));
  await db.run(someRow(caseCycles, { id: 'y', caseId: 'c', number: 1, closedAt: now, outcome: 'delivered' }));
  const device = { caseId: 'c', caseCycleId: 'y', itemIndex: 1, decision: 'accepted' } as const;
  await db.run(someRow(caseItems, { id: 'i', ...device, agreedPrice, actualPrice }));
  const { devices } = await readPriceGap(db, someReportViewer({ now }), { period: periodOf('today', now) });
  const [found] = devices.map(({ gap, gapPercent, isOverThreshold }) => [gap, gapPercent, isOverThreshold]);
  expect(found).toEqual(expected);
});
