/*
 * Checks readStock against a test database that is filled part by part. A new database before each
 * test keeps the rows of one test out of the totals of the next. All times are counted from one
 * fixed moment, so the limits of the period and of dead stock fall on the same side in every run.
 * The expected numbers are small enough to work out by hand from the rows that a test inserts.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import type { PartialRow } from '#core/db/table.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { DAY } from '#core/time/durations.ts';
import { periodOf } from '#core/time/period.ts';
import { someReportViewer } from '../../testing/some-report-viewer.ts';
import { readStock } from './read-stock.ts';

const now = Date.parse('2026-03-09T12:00:00Z');
const owner = someReportViewer({ now });
const filters = { period: periodOf('last30', now) };

let db: Database;

beforeEach(() => {
  db = testDatabase();
});

/**
 * The given values are spread last, so a test can override any default, such as the buying price
 * of 10. The name equals the id.
 */
const part = (id: string, values: PartialRow<typeof parts>) =>
  db.run(someRow(parts, { id, name: id, buyPrice: 10, avgCost: null, lastMovementAt: now, ...values }));

it('names first what is gone, then what runs out soonest', async () => {
  await part('enough', { qtyCache: 9, alertThreshold: 8 });
  await part('half', { qtyCache: 4, alertThreshold: 8 });
  await part('quarter', { qtyCache: 2, alertThreshold: 8 });
  await part('reserved', { qtyCache: 3, reservedQtyCache: 3 });
  await part('missing', { qtyCache: -2 });
  await part('short of one in ten', { qtyCache: -1, alertThreshold: 10 });
  await part('short of four in ten', { qtyCache: -4, alertThreshold: 10 });
  await part('given up', { isActive: false, qtyCache: 0 });
  const { low, negative } = await readStock(db, owner, filters);
  const short = ['missing', 'short of four in ten', 'short of one in ten'];
  // The order agrees with available pieces divided by the threshold: -4 / 10 = -0.4 comes before
  // -1 / 10 = -0.1, then 0 for the reserved part, 2 / 8 = 0.25 and 4 / 8 = 0.5. The part with 9
  // pieces is above its threshold of 8, and the inactive one is left out.
  expect(low.map(({ id }) => id)).toEqual([...short, 'reserved', 'quarter', 'half']);
  expect(negative.map(({ id }) => id)).toEqual(expect.arrayContaining(short));
});

it('calls dead what nobody has needed for the days that the shop says', async () => {
  await part('never', { qtyCache: 1, lastMovementAt: null });
  await part('long ago', { qtyCache: 1, lastMovementAt: now - 200 * DAY });
  await part('on the day', { qtyCache: 1, lastMovementAt: now - 90 * DAY });
  await part('gone', { qtyCache: 0, lastMovementAt: now - 200 * DAY });
  const { dead } = await readStock(db, owner, filters);
  // Exactly 90 days is not yet dead, a part that never moved is, and a part without pieces is not,
  // however long ago it moved.
  expect(dead.map(({ id }) => id)).toEqual(['never', 'long ago']);
});

it('does not know what the stock cost while that of a piece is unknown, and tells it to nobody who may not see it', async () => {
  await part('a', { qtyCache: 2 });
  await part('none left', { qtyCache: 0, buyPrice: null });
  // 2 pieces at 10 make 20. The part with no pieces left adds 0 although its price is unknown,
  // while the single piece of b further down makes the whole total null.
  expect((await readStock(db, owner, filters)).total.cost).toBe(20);
  const cashier = { ...owner, seesCosts: false };
  expect((await readStock(db, cashier, filters)).total.cost).toBeUndefined();
  await part('b', { qtyCache: 1, buyPrice: null });
  expect((await readStock(db, owner, filters)).total.cost).toBeNull();
});

it('looks at one branch by its own shelf and movements', async () => {
  await part('a', { qtyCache: 5, branchQtyCache: '{"here":2,"there":3}', alertThreshold: 2 });
  // This text is not a JSON object, so the part counts as 0 pieces in a branch while the shop
  // still has 5.
  await part('b', { qtyCache: 5, branchQtyCache: 'lost', alertThreshold: 0 });
  const moves = { here: -4, there: -1 };
  for (const [branchId, qty] of Object.entries(moves)) {
    const move = { partId: 'a', type: 'case_use', qty, occurredAt: now - 100 * DAY } as const;
    await db.run(someRow(stockMovements, { id: branchId, branchId, ...move }));
    await db.run(someRow(stockMovements, { id: `${branchId}2`, branchId, ...move, occurredAt: now - DAY }));
  }
  const { total, low, movement } = await readStock(db, owner, { ...filters, branchId: 'here' });
  // Of the two movements in the branch, the one of 100 days ago lies before the period. The stock
  // went from 2 + 4 = 6 to 2, which gives an average of 4.
  expect([total.qty, movement.consumed, movement.averageStock]).toEqual([2, 4, 4]);
  expect(low.map(({ id, available }) => [id, available])).toEqual([
    ['b', 0],
    ['a', 2],
  ]);
  // Members of some branches see the stock of the whole shop, but only the movements of their own branches.
  const ofBranch = { ...owner, branchIds: ['there'] };
  const there = await readStock(db, ofBranch, filters);
  // The shop has 5 + 5 = 10 pieces. In reach are 5 - 2 = 3 of a and 5 of b, so 8 now and 9 at the
  // start, which gives 8.5.
  expect([there.total.qty, there.movement.consumed, there.movement.averageStock]).toEqual([10, 1, 8.5]);
});
