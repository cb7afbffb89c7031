/*
 * Runs readTopProblems against a test database that is set up anew before each test. A helper adds
 * a repair with its first cycle and one device, all under the same id, and the tests vary what the
 * device or the repair says. They cover grouping and averages, the spelling of models, and which
 * visits fall into the period.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import type { NewRow } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { commonProblems } from '#core/db/tables/common-problems.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { withoutSample } from '#core/db/without-sample.ts';
import { DAY } from '#core/time/durations.ts';
import { periodOf } from '#core/time/period.ts';
import { someReportViewer } from '../../testing/some-report-viewer.ts';
import { readTopProblems } from './read-top-problems.ts';

const now = Date.parse('2026-03-09T12:00:00Z');
const owner = someReportViewer({ now });
const filters = { period: periodOf('last7', now) };

let db: Database;

/** Adds a repair with one device. */
async function device(
  id: string,
  reportedProblem: string,
  values: Partial<NewRow<typeof caseItems>> = {},
  repair: Partial<NewRow<typeof cases>> = {},
) {
  // The repair has a single device, so its total is set to the amount of that device.
  const billedTotal = values.billableAmount ?? 0;
  await db.run(someRow(cases, { id, customerId: 'c', receivedAt: now, billedTotal, ...repair }));
  // The cycle opens long before the period and the device is counted all the same, because a first
  // cycle is dated by receivedAt. Being closed, it also has a billed amount.
  await db.run(
    someRow(caseCycles, { id, caseId: id, number: 1, openedAt: 1, closedAt: now, outcome: 'delivered' }),
  );
  const ids = { id, caseId: id, caseCycleId: id, itemIndex: 1, labelCode: id };
  await db.run(someRow(caseItems, { ...ids, reportedProblem, ...values }));
}

beforeEach(() => {
  db = testDatabase();
});

it("counts a fault once a device, by the shop's name for it or else by what its owner said", async () => {
  await db.run(someRow(commonProblems, { id: 'screen', label: 'Écran', labelI18n: '{"en":"Screen"}' }));
  const screen = { reportedProblemIds: '["screen","screen",""]' };
  await device('a', 'ignored', { ...screen, decision: 'accepted', billableAmount: 1_000 });
  await device('b', '', { ...screen, decision: 'refused', billableAmount: 501 });
  // This decision is no answer to an offer, so the acceptance rate of the group stays null.
  await device('c', ' No  sound ', { decision: 'not_repairable' });
  await device('d', 'no sound');
  await device('e', '');
  const { problems } = await readTopProblems(db, owner, filters);
  // Five devices were received, so two of them make 4,000, where 10,000 is the whole. The device
  // without any description belongs to no group but is among the five. The average of 1,000 and
  // 501 is 750.5, rounded to 751. Both groups have two devices and are therefore ordered by name.
  expect(problems).toEqual([
    {
      label: { fr: 'Écran', en: 'Screen', ar: 'Écran' },
      count: 2,
      share: 4_000,
      acceptanceRate: 5_000,
      averageBilled: 751,
    },
    { label: 'No sound', count: 2, share: 4_000, acceptanceRate: null, averageBilled: 0 },
  ]);
  const technician = { ...owner, may: new Set(['reports.view'] as const) };
  const seen = await readTopProblems(db, technician, filters);
  expect(seen.problems.map(({ averageBilled }) => averageBilled)).toEqual([undefined, undefined]);
});

it('names models however they are written, with their most frequent faults', async () => {
  const phone = { brand: 'Samsung', model: 'A12' };
  // Together with the device typed differently below, the faults come to two each for a and d and
  // one each for b and c. Equal counts go by name, so b takes the third place.
  for (const [index, problem] of ['b', 'a', 'c', 'd', 'a'].entries())
    await device(`p${index}`, problem, phone);
  await device('typed', 'd', { brand: ' samsung', model: 'a12 ' });
  const { models } = await readTopProblems(db, owner, filters);
  expect(models).toEqual([
    {
      brand: 'Samsung',
      model: 'A12',
      count: 6,
      share: 10_000,
      acceptanceRate: null,
      topProblems: ['a', 'd', 'b'],
    },
  ]);
});

it('takes what came in over the period, again too, and only what the reader sees', async () => {
  await device('new', 'x', {}, { technicianId: 'karim' });
  // Seven days back lies before the period. That its first cycle was closed today does not bring
  // the repair in.
  await device('old', 'x', {}, { receivedAt: now - 7 * DAY, currentCycle: 2 });
  await device('sample', 'x', {}, { isDemo: true });
  const count = async (who = owner) =>
    (await readTopProblems(withoutSample(db), who, filters)).problems[0]?.count;
  expect(await count()).toBe(1);
  // The second cycle opens within the period, so the old repair now counts once, with the device
  // of that cycle.
  await db.run(someRow(caseCycles, { id: 'again', caseId: 'old', number: 2, openedAt: now }));
  const again = { id: 'again', caseId: 'old', caseCycleId: 'again', itemIndex: 1, labelCode: 'x' };
  await db.run(someRow(caseItems, { ...again, cycle: 2, reportedProblem: 'x' }));
  expect(await count()).toBe(2);
  expect(await count({ ...owner, seesRepairs: 'own' })).toBe(1);
});
