/*
 * Checks how readDebts settles, ages, filters and orders debts. Each test fills its own test
 * database, mostly through repair(), which writes a case, its customer and one cycle for each
 * visit. Ages are counted back from a fixed moment, so the results do not depend on the clock.
 */
import { expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { NewRow } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { withoutSample } from '#core/db/without-sample.ts';
import { DAY } from '#core/time/durations.ts';
import { periodOf } from '#core/time/period.ts';
import { someReportViewer } from '../../testing/some-report-viewer.ts';
import { readDebts } from './read-debts.ts';

const now = Date.parse('2026-03-09T12:00:00Z');
const viewer = someReportViewer({ now });
const filters = { period: periodOf('last30', now) };

/**
 * The days tell how long ago the visit ended, and null means that it is still open. An outcome
 * that is left out counts as delivered.
 */
type Visit = readonly [
  billed: number,
  daysAgo: number | null,
  outcome?: NewRow<typeof caseCycles>['outcome'],
];

/** A repair for a customer with this name, and the amount billed for each of its visits. */
async function repair(
  db: Database,
  id: string,
  paid: number,
  visits: readonly Visit[],
  values: Partial<NewRow<typeof cases>> = {},
) {
  // The totals of the case come from its visits, so both agree: visits of 4,000 and 6,000 with
  // 5,000 paid leave a balance of 5,000.
  const billed = visits.reduce((sum, [amount]) => sum + amount, 0);
  const money = { billedTotal: billed, paidTotal: paid, balance: billed - paid, currentCycle: visits.length };
  // The given values come last and can replace any of the defaults. The same id serves for the
  // case, the customer and the name.
  await db.run(someRow(cases, { id, customerId: id, status: 'delivered', ...money, ...values }));
  await db.run(someRow(customers, { id, name: id, tags: '["pro"]' }));
  for (const [index, [amount, daysAgo, outcome = 'delivered']] of visits.entries()) {
    // The current cycle is stored with 0 billed, so its amount has to be derived from the total of
    // the case less the earlier cycles.
    const isCurrent = index === visits.length - 1;
    const cycle = { caseId: id, number: index + 1, openedAt: 1, billedTotal: isCurrent ? 0 : amount };
    const closed = daysAgo === null ? {} : { closedAt: now - daysAgo * DAY, outcome };
    await db.run(someRow(caseCycles, { id: `${id}-${index}`, ...cycle, ...closed }));
  }
}

// Each expected value holds the amounts by age and the oldest days, or undefined when nobody is
// listed. In the first case, 5,000 paid covers the visit of 4,000 and 1,000 of the next, which
// leaves 5,000 that is 5 days old.
it.each<[string, number, Visit[], unknown]>([
  [
    'what was paid settles the first visit before the second',
    5_000,
    [
      [4_000, 40],
      [6_000, 5],
    ],
    [[5_000, 0, 0], 5],
  ],
  [
    'nothing was paid',
    0,
    [
      [4_000, 40],
      [6_000, 5],
    ],
    [[6_000, 4_000, 0], 40],
  ],
  [
    'ages end with their last day',
    0,
    [
      [1, 30],
      [2, 31],
      [4, 60],
      [8, 61],
    ],
    [[1, 6, 8], 61],
  ],
  [
    'a repair that came back is not over',
    0,
    [
      [4_000, 40],
      [6_000, null],
    ],
    [[0, 4_000, 0], 40],
  ],
  [
    'some of the price was taken off when it came back',
    0,
    [
      [10_500, 40],
      [-500, null],
    ],
    [[0, 10_000, 0], 40],
  ],
  ['given back without a repair', 0, [[500, 1, 'returned_unrepaired']], [[500, 0, 0], 1]],
  ['cancelled', 0, [[500, 1, 'cancelled']], undefined],
  ['still on the bench', 0, [[500, null]], undefined],
])('owes by age: %s', async (_, paid, visits, expected) => {
  const db = testDatabase();
  await repair(db, 'amel', paid, visits);
  const [debtor] = await readDebts(db, viewer, filters);
  // Without a debtor the && passes undefined on, which is what the cancelled and unfinished
  // repairs expect.
  expect(debtor && [debtor.byAge, debtor.oldestDays]).toEqual(expected);
});

it('ages what was sold on credit from the day of the sale', async () => {
  const db = testDatabase();
  await repair(db, 'amel', 0, [[500, 1]]);
  // Of 1,000 sold 40 days ago, 300 is paid, so 700 falls into the second age beside the 500 of the
  // repair in the first.
  const sale = { customerId: 'amel', total: 1_000, soldAt: now - 40 * DAY, branchId: 'x' };
  await db.run(someRow(sales, { id: 's', ...sale }));
  await db.run(someRow(payments, { id: 'p', saleId: 's', amount: 300, type: 'final' }));
  expect(await readDebts(db, viewer, filters)).toMatchObject([
    { debt: 1_200, byAge: [500, 700, 0], oldestDays: 40 },
  ]);
  // The sale is in branch x and the repair is not, so its 500 drops out.
  expect(await readDebts(db, viewer, { ...filters, branchId: 'x' })).toMatchObject([{ debt: 700 }]);
});

it('lists the largest debts first, of whom and from what one asks for', async () => {
  // Customers a and b owe the same and must come out by name, although b is written first. The 499
  // of c lies just below the minimum of 500, and d would lead the list if sample rows counted.
  const db = testDatabase();
  await repair(db, 'b', 0, [[500, 1]], { branchId: 'x' });
  await repair(db, 'a', 0, [[500, 1]], { technicianId: 'karim' });
  await repair(db, 'c', 0, [[499, 1]]);
  await repair(db, 'd', 0, [[900, 1]], { isDemo: true });
  const names = async (chosen: object, who = viewer) =>
    (await readDebts(withoutSample(db), who, { ...filters, ...chosen })).map(({ name }) => name).join(' ');
  expect(await names({})).toBe('a b c');
  expect(await names({ minAmount: 500 })).toBe('a b');
  expect(await names({ branchId: 'x' })).toBe('b');
  expect(await names({ tag: 'pro' })).toBe('a b c');
  expect(await names({ tag: 'private' })).toBe('');
  // A viewer limited to their own repairs sees just the one given to karim.
  expect(await names({}, { ...viewer, seesRepairs: 'own' })).toBe('a');
});

it('names a number on which the debtor answers', async () => {
  const db = testDatabase();
  await repair(db, 'amel', 0, [[500, 1]]);
  // The primary number is the one flagged as wrong below, so the second number has to be chosen in
  // its place.
  await db.run(sql`UPDATE ${customers} SET primary_phone = '+213555000001'`);
  const phones = [
    { id: 'p', phone: '+213555000001', flaggedWrongNumberAt: 1 },
    { id: 'q', phone: '+213555000002' },
  ];
  await db.batch(phones.map((phone) => someRow(customerPhones, { ...phone, customerId: 'amel' })));
  expect(await readDebts(db, viewer, filters)).toMatchObject([{ phone: '+213555000002' }]);
});
