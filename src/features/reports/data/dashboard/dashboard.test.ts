/*
 * Runs the queries of the dashboard on a test database and checks their figures for an owner, a
 * technician who sees his own repairs and a cashier who sees none. Each test starts with a new
 * database and adds its rows through small helpers, with times set relative to one fixed `now`.
 * Most figures are read through `withoutSample`, while rows are written to `db` itself.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Database, Reader } from '#core/db/database.ts';
import type { NewRow } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { parts } from '#core/db/tables/parts.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { syncState } from '#core/db/tables/sync-state.ts';
import { users } from '#core/db/tables/users.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { withoutSample } from '#core/db/without-sample.ts';
import { insert } from '#core/db/write.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { DAY, HOUR } from '#core/time/durations.ts';
import { periodOf } from '#core/time/period.ts';
import { readCollected } from './collected.ts';
import { countOpenRepairs } from './open-repairs.ts';
import { type RepairSet, readRepairSet } from './repair-sets.ts';
import { readRevenue } from './revenue.ts';
import { listUnpaidSales, readUnpaid } from './unpaid.ts';
import { readWorkload } from './workload.ts';

/** Half past midnight in Algiers, which is still the day before in UTC. */
const now = Date.parse('2026-03-09T23:30:00Z');
const owner = someViewer({ userId: 'amel' });
/**
 * Names no `userId`, so it relies on the default of `someViewer` being the `karim` that the
 * repairs below have as technician.
 */
const karim = someViewer({ seesRepairs: 'own' });
const cashier = someViewer({ userId: 'lina', seesRepairs: 'none' });

let db: Database;
let read: Reader;

/**
 * Each repair gets a customer of its own, such as `of-late`, unless the test names one. Debts
 * therefore add up across repairs only where a test wants it.
 */
async function repair(id: string, values: Partial<NewRow<typeof cases>> = {}) {
  await db.run(someRow(cases, { id, customerId: `of-${id}`, status: 'in_progress', ...values }));
}

async function paid(id: string, amount: number, values: Partial<NewRow<typeof payments>> = {}) {
  const usual = { type: 'partial', method: 'cash', receivedAt: now } as const;
  await db.run(someRow(payments, { id, amount, ...usual, ...values }));
}

/**
 * Gives the ids in the order of the rows, so an expected string checks the order too. The limit of
 * 50 is far above what a test adds, so the count must equal the number of rows.
 */
async function ids(set: RepairSet, viewer = owner, range: 'today' | 'last7' = 'today'): Promise<string> {
  const moment = { now, period: periodOf(range, now), uncollectedDays: 7 };
  const { count, rows } = await readRepairSet(read, viewer, { set, limit: 50 }, moment);
  expect(count).toBe(rows.length);
  return rows.map(({ id }) => id).join(' ');
}

beforeEach(() => {
  db = testDatabase();
  read = withoutSample(db);
});

it('counts what waits for somebody, and shows the same repairs', async () => {
  // `late` and `due` stand on both sides of the limit: promised a millisecond ago is overdue,
  // promised for this very moment is not.
  await repair('late', { promisedAt: now - 1, technicianId: 'karim' });
  await repair('due', { promisedAt: now });
  // An hour before `now` is 23:30 of the day before in Algiers, so this repair is missing from
  // today's received ones but is among those of the last 7 days.
  await repair('call', { status: 'inspected', needsContact: true, receivedAt: now - HOUR });
  // Its promise is long past, but a repair that is ready is no longer overdue. It has been ready
  // for 7 days and a millisecond, which makes it uncollected, while `fresh` with exactly 7 days is
  // not.
  await repair('waits', { status: 'ready_for_pickup', promisedAt: 1, readyAt: now - 7 * DAY - 1 });
  await repair('fresh', { status: 'ready_for_pickup', readyAt: now - 7 * DAY, receivedAt: now });
  await repair('gone', { status: 'delivered', needsContact: true, promisedAt: 1, closedAt: now });
  await repair('sample', { promisedAt: 1, needsContact: true, receivedAt: now, isDemo: true });
  expect(await ids({ of: 'overdue' })).toBe('late');
  expect(await ids({ of: 'toCall' })).toBe('call');
  expect(await ids({ of: 'uncollected' })).toBe('waits');
  expect(await ids({ of: 'received' })).toBe('fresh');
  expect(await ids({ of: 'received' }, owner, 'last7')).toBe('fresh call');
  expect(await ids({ of: 'delivered' })).toBe('gone');
  // The counts add up to 5: `late`, `due`, `call`, `waits` and `fresh`. The delivered repair and
  // the sample are left out, and groups without repairs still give a 0.
  expect((await countOpenRepairs(read, owner)).map(({ count }) => count)).toEqual([0, 1, 0, 0, 2, 0, 2, 0]);
  expect([await ids({ of: 'overdue' }, karim), await ids({ of: 'toCall' }, karim)]).toEqual(['late', '']);
  expect(await ids({ of: 'overdue' }, cashier)).toBe('');
});

it('sums up the money of the day: refunds off, credit and sample customers left out, counter sales in', async () => {
  await repair('own', { technicianId: 'karim' });
  await db.run(insert(syncState, { key: 'onboarding.sample_ids', value: '{"customers":["sample"]}' }));
  await paid('a', 5_000, { caseId: 'own', customerId: 'c' });
  await paid('back', -2_000, { type: 'refund', customerId: 'c' });
  await paid('counter', 700, { customerId: null, method: 'card_tpe' });
  // As only a later version of the app takes it.
  await paid('wallet', 50, { method: 'wallet' as 'cash' });
  // Received at 23:30 of the day before in Algiers: not part of today, but the 900 of the sixth
  // day in the week below.
  await paid('late', 900, { receivedAt: now - HOUR });
  await paid('credit', 900, { method: 'customer_credit' });
  await paid('lost', 900, { type: 'write_off' });
  await paid('sample', 900, { customerId: 'sample' });
  const today = periodOf('today', now);
  expect(await readCollected(read, owner, today)).toEqual([
    { method: 'cash', amount: 3_000 },
    { method: 'card_tpe', amount: 700 },
    { method: 'wallet', amount: 50 },
  ]);
  // The refund names no repair, so it is not taken off for Karim: he gets the 5,000 of his repair
  // and not 3,000.
  expect(await readCollected(read, karim, today)).toEqual([{ method: 'cash', amount: 5_000 }]);
  expect(await readCollected(read, cashier, today)).toEqual([]);
  const week = await readRevenue(read, { ...owner, seesCosts: false }, periodOf('last7', now));
  // One figure for each day, oldest first, with 0 where nothing came in. The last is 5,000 - 2,000
  // + 700 + 50 = 3,750.
  expect(week.map(({ collected }) => collected)).toEqual([0, 0, 0, 0, 0, 900, 3_750]);
});

it('takes from a reopened repair what its own cycle billed, less what the devices cost', async () => {
  // The total of the repair covers both cycles. The second one therefore billed 15,000 - 10,000 =
  // 5,000, although its own row says 0, and less the cost of 1,200 this leaves a margin of 3,800.
  await repair('twice', { status: 'delivered', currentCycle: 2, billedTotal: 15_000 });
  for (const [number, closedAt, billedTotal] of [
    [1, 1, 10_000],
    [2, now, 0],
  ] as const) {
    const cycle = { id: `y${number}`, caseId: 'twice', number, openedAt: 1 };
    await db.run(someRow(caseCycles, { ...cycle, closedAt, billedTotal, outcome: 'delivered' }));
  }
  const device = { id: 'i', caseId: 'twice', itemIndex: 1, labelCode: 'x', reportedProblem: 'x' };
  await db.run(someRow(caseItems, { ...device, caseCycleId: 'y2', cycle: 2, costTotal: 1_200 }));
  const days = await readRevenue(read, owner, periodOf('today', now));
  expect(days).toEqual([{ day: '2026-03-10', collected: 0, margin: 3_800 }]);

  // The part has neither a buying price nor an average cost. The margin must then be null, as
  // 3,800 would pass over a cost that nobody knows.
  await db.run(someRow(parts, { id: 'p', buyPrice: null, avgCost: null }));
  const line = { name: 'Écran', sellPrice: 1, lineTotal: 1, caseId: 'twice', caseItemId: 'i', partId: 'p' };
  await db.run(someRow(caseParts, { id: 'l', ...line }));
  const [unknown] = await readRevenue(read, owner, periodOf('today', now));
  expect(unknown?.margin).toBeNull();
});

it('names who owes most, and who has most to do', async () => {
  await db.run(someRow(users, { id: 'karim', name: 'Karim', phone: '+213550000000' }));
  // Customer `c` owes 500 + 700 = 1,200 for two repairs, not to be confused with repair `c`, whose
  // customer is `of-c`. The cancelled repair and the voided sale count for nothing, and the sale
  // on credit still lacks 1,000 - 400 = 600. Together that is 2,700 from 3 customers.
  await repair('a', { balance: 500, customerId: 'c', technicianId: 'karim' });
  await repair('b', { balance: 700, customerId: 'c', status: 'delivered' });
  await repair('c', { balance: 900, status: 'waiting_parts' });
  await repair('d', { balance: 9_000, status: 'cancelled' });
  await db.run(someRow(sales, { id: 'on-credit', customerId: 'd', total: 1_000 }));
  await paid('part-of-it', 400, { saleId: 'on-credit' });
  await db.run(someRow(sales, { id: 'voided', customerId: 'd', total: 5_000, status: 'voided' }));
  const { total, customers, debtors } = await readUnpaid(read, owner);
  expect([total, customers]).toEqual([2_700, 3]);
  expect(debtors.map(({ balance, repairs, sales }) => [balance, repairs, sales])).toEqual([
    [1_200, 2, 0],
    [900, 1, 0],
    [600, 0, 1],
  ]);
  expect(await listUnpaidSales(db, owner, 'd')).toMatchObject([{ id: 'on-credit', owed: 600 }]);
  // Of all these debts, only repair `a` is Karim's.
  expect((await readUnpaid(read, karim)).total).toBe(500);
  expect(await ids({ of: 'unpaid', customerId: 'c' })).toBe('b a');
  // Work counts only while it is open: `a` for Karim and `c` for nobody, which gives a row with
  // the name null. The delivered and the cancelled repair are not in it.
  expect((await readWorkload(read, owner)).map(({ name, total }) => [name, total])).toEqual([
    ['Karim', 1],
    [null, 1],
  ]);
  // Null asks for the repairs without a technician. It does not mean that any technician will do,
  // or `a` would be listed too.
  expect(await ids({ of: 'inWork', technicianId: null })).toBe('c');
});
