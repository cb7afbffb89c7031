/*
 * Runs the lists of active and closed repairs, their counts and their search against a test
 * database. Each test stores a few repairs with `repair`, then reads them back through the
 * conditions that the app builds, mostly as a string of ids so that order and content are checked
 * at once. `beforeEach` makes a new database with three customers, so no repair is left over from
 * another test.
 */
import { beforeEach, expect, it } from 'vitest';
import type { CaseStatus } from '#core/codes/cases.ts';
import { normaliseSearchName } from '#core/data/search-name.ts';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { DAY } from '#core/time/durations.ts';
import { caseDeviceLine, caseDisplayReference, countCases } from '../case-summary.ts';
import { daysLate } from '../lateness.ts';
import { searchCases } from '../lookup/find-cases.ts';
import { type ActiveCaseFilter, everyActiveCase } from './active-case-view.ts';
import { amongActive, listActiveCases } from './active-cases.ts';
import { countForBoard } from './board-counts.ts';
import { amongClosed, type ClosedCaseFilter, everyClosedCase, listClosedCases } from './closed-cases.ts';

const now = Date.UTC(2026, 2, 31, 12);
const all = someViewer();

let db: Database;

/**
 * `promised` and `ready` are days from `now`, negative for the past. `moved` and `closed` are
 * plain timestamps, of which only the order matters.
 */
interface Repair {
  id: string;
  status?: CaseStatus;
  urgent?: boolean;
  promised?: number;
  ready?: number;
  technician?: string;
  balance?: number;
  customer?: string;
  moved?: number;
  closed?: number;
}

/**
 * Without other values it stores an open, normal repair of customer `c1` with no promise, no
 * technician and nothing to pay. The reference comes from the id: `a1` becomes `MNT-A1`.
 */
async function repair({
  id,
  status = 'in_progress',
  urgent,
  promised,
  ready,
  technician,
  balance,
  customer,
  moved = 1,
  closed,
}: Repair) {
  await db.run(
    someRow(cases, {
      id,
      reference: `MNT-${id.toUpperCase()}`,
      customerId: customer ?? 'c1',
      status,
      statusChangedAt: moved,
      closedAt: closed ?? null,
      priority: urgent ? 'urgent' : 'normal',
      technicianId: technician ?? null,
      promisedAt: promised === undefined ? null : now + promised * DAY,
      balance: balance ?? 0,
      readyAt: ready === undefined ? null : now + ready * DAY,
    }),
  );
}

/**
 * Returns the ids in the order of the list, joined by spaces. Each call also checks that
 * `countCases` agrees with the list, which holds only as long as fewer repairs match than the
 * limit of 50.
 */
async function ids(filter: Partial<ActiveCaseFilter> = {}, viewer = all): Promise<string> {
  const where = amongActive(viewer, { ...everyActiveCase, ...filter }, now);
  const found = await listActiveCases(db, where, 50);
  expect(await countCases(db, where)).toEqual({ count: found.length });
  return found.map(({ id }) => id).join(' ');
}

function closed(filter: Partial<ClosedCaseFilter> = {}) {
  return listClosedCases(db, amongClosed(all, { ...everyClosedCase, ...filter }), 200);
}

beforeEach(async () => {
  db = testDatabase();
  for (const [id, name] of [
    ['c1', 'Amel Benali'],
    ['c2', 'Élodie Ben Saïd'],
    ['c3', 'أحمد بن علي'],
  ] as const) {
    // The search name is stored in normalised form, as the app would have it; the searches without
    // accents below rely on it.
    await db.run(someRow(customers, { id, name, searchName: normaliseSearchName(name) }));
  }
});

it('shows the first repairs of each column on the board, however many are in another', async () => {
  for (const day of [1, 2, 3]) await repair({ id: `p${day}`, status: 'pending', promised: day });
  await repair({ id: 'r', status: 'ready_for_pickup' });
  // The same condition serves the list, the board and the counts, so they differ only in how they
  // pick from these four repairs.
  const where = amongActive(all, everyActiveCase, now);
  const shown = async (layout: 'list' | 'board') =>
    (await listActiveCases(db, where, 3, all, layout)).map(({ id }) => id).join(' ');
  expect(await shown('list')).toBe('p1 p2 p3');
  // The board takes the first of each column before any second one: `p1` and `r`, then `p2` fills
  // the limit of 3. These are then put back in the order of the list, where `r` comes last as it
  // has no promised time.
  expect(await shown('board')).toBe('p1 p2 r');
  const { count, board } = await countForBoard(db, where);
  // The counts ignore the limit: all three pending repairs are counted, though the board shows
  // two.
  expect(count).toBe(4);
  expect(board).toMatchObject([
    { status: 'pending', count: 3 },
    { status: 'ready_for_pickup', count: 1 },
  ]);
});

it('puts urgent repairs first, then what was promised soonest', async () => {
  await repair({ id: 'a' });
  await repair({ id: 'b', promised: 2 });
  await repair({ id: 'c', promised: 1 });
  await repair({ id: 'd', urgent: true });
  await repair({ id: 'e', status: 'delivered', urgent: true });
  // `d` is first although nothing was promised, `a` without a promise is last, and `e` is missing
  // because a delivered repair is not open, urgent or not.
  expect(await ids()).toBe('d c b a');
});

it('filters by lateness, balance, waiting owners and technician', async () => {
  await repair({ id: 'late', promised: -1, technician: 'karim' });
  await repair({ id: 'done', promised: -1, status: 'ready_for_pickup', ready: -8 });
  await repair({ id: 'fresh', status: 'ready_for_pickup', ready: -6, balance: 500 });
  // `done` was promised for the same day, but it waits for its owner and so is not late.
  expect(await ids({ overdue: true })).toBe('late');
  const listed = await listActiveCases(db, amongActive(all, everyActiveCase, now), 50);
  // `late` is one day and 2 ms over, which makes 1. For the others `daysLate` gives undefined,
  // which the empty array drops.
  expect(listed.flatMap((one) => daysLate(one, now + 2) ?? [])).toEqual([1]);
  // `done` has been ready for 8 days, which is more than 7; `fresh` has been for 6.
  expect(await ids({ uncollectedDays: 7 })).toBe('done');
  expect(await ids({ withBalance: true })).toBe('fresh');
  // The viewer made by `someViewer` is the technician `karim`, so `mine` and the right to see only
  // one's own repairs lead to the same repair.
  expect(await ids({ mine: true })).toBe('late');
  // `delivered` is not an open status and falls out of the choice, which leaves `in_progress`.
  expect(await ids({ statuses: new Set(['in_progress', 'delivered']) })).toBe('late');
  expect(await ids({}, { ...all, seesRepairs: 'own' })).toBe('late');
  expect(await ids({}, { ...all, tenantId: 'other' })).toBe('');
});

// Names match from the start of a word, in any order and without regard to accents or case: `SAID
// elo` finds Élodie Ben Saïd, `lodie` finds nobody. A phone number is also found by its last
// digits, with spaces or invisible direction marks around it, and a reference with the suffix of a
// later cycle.
it.each([
  ['mnt-a1', 'a1'],
  ['MNT-A1-R2', 'a1'],
  ['elodie', 'a2'],
  ['SAID elo', 'a2'],
  ['lodie', ''],
  ['احمد', 'a3'],
  ['0555 12', 'a1'],
  ['\u20660555 12 34 56\u2069', 'a1'],
  ['34 56', 'a1'],
  ['356789', 'a1'],
  ['ben', 'a1 a2'],
])('finds by what somebody types: %s', async (search, expected) => {
  // The phone belongs to the customer of `a1` and the serial number to its device, so a search by
  // digits may find that repair alone.
  await db.batch([
    someRow(customerPhones, {
      id: 'p',
      customerId: 'c1',
      phone: '+213555123456',
      phoneDigits: '213555123456',
      nationalDigits: '555123456',
    }),
    someRow(caseItems, {
      id: 'i',
      caseId: 'a1',
      caseCycleId: 'y',
      itemIndex: 1,
      labelCode: 'x',
      reportedProblem: 'Écran',
      serialImei: '35678901',
    }),
  ]);
  for (const [id, customer] of [
    ['a1', 'c1'],
    ['a2', 'c2'],
    ['a3', 'c3'],
  ] as const)
    await repair({ id, customer });
  expect(await ids({ search })).toBe(expected);
});

it('names the number on which the customer answers, not one that turned out to be a stranger’s', async () => {
  await repair({ id: 'a1' });
  const phones = [
    { id: 'p', phone: '+213555000001', flaggedWrongNumberAt: 1 },
    { id: 'q', phone: '+213555000002' },
  ];
  // Makes the flagged number the customer's main one, so that the test fails if the list simply
  // shows the main number.
  await db.run(sql`UPDATE ${customers} SET primary_phone = ${phones[0]!.phone} WHERE id = 'c1'`);
  await db.batch(phones.map((phone) => someRow(customerPhones, { ...phone, customerId: 'c1' })));
  const [found] = await listActiveCases(db, amongActive(all, everyActiveCase, now), 50);
  expect(found?.customerPhone).toBe('+213555000002');
});

it('lists the last repair that ended first, also before the server has heard of it', async () => {
  await repair({ id: 'first', status: 'delivered', moved: 10, closed: 10 });
  await repair({ id: 'unsent', status: 'delivered', moved: 30 });
  await repair({ id: 'second', status: 'cancelled', moved: 20, closed: 20 });
  // `unsent` has no closing time yet, so the time of its last status change, 30, stands in and
  // puts it before 20 and 10.
  expect((await closed()).map(({ id }) => id)).toEqual(['unsent', 'second', 'first']);
  expect((await closed({ outcome: 'cancelled' })).map(({ id }) => id)).toEqual(['second']);
  await repair({ id: 'reopened', status: 'pending', closed: 10 });
  // The reopened repair still has a closing time, but its status is open. The search must put it
  // before the three closed ones, which match `MNT` as well.
  expect((await searchCases(db, all, { search: 'MNT', limit: 20 })).rows[0]?.id).toBe('reopened');
});

it('sums a repair up, and tells closed ones apart', async () => {
  await repair({ id: 'a', status: 'delivered' });
  // Both devices share the case and its cycle; `itemIndex` decides which one the summary
  // describes.
  const item = { caseId: 'a', caseCycleId: 'y', labelCode: 'x', reportedProblem: 'Écran cassé' };
  await db.batch([
    someRow(caseItems, { ...item, id: 'i1', itemIndex: 1, brand: 'Samsung', model: 'A54' }),
    someRow(caseItems, { ...item, id: 'i2', itemIndex: 2 }),
  ]);
  const [found] = await closed();
  expect(found).toMatchObject({
    customerName: 'Amel Benali',
    device: 'Samsung A54',
    problem: 'Écran cassé',
    itemCount: 2,
  });
  // The line names the first device and adds how many more there are: 2 devices give `+1`.
  expect(caseDeviceLine(found!)).toBe('Samsung A54 +1');
  // The first cycle has no suffix, so the number is one less than the cycle: cycle 3 gives `R2`.
  expect(caseDisplayReference({ reference: 'MNT-000007', currentCycle: 3 })).toBe('MNT-000007-R2');
});
