/*
 * Checks the low stock count, the reorder list and the stock summary against rows in a test
 * database. Each test builds its own database, adds parts with only the columns that matter to it,
 * and compares what the query returns. The count and the list share one condition, which goes by
 * the stock less what is reserved.
 */
import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import type { PartialRow } from '#core/db/table.ts';
import { parts } from '#core/db/tables/parts.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { withoutSample } from '#core/db/without-sample.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { writeState } from '#core/sync/sync-state.ts';
import { countLowStock, readLowStock } from './low-stock.ts';
import { readStockSummary } from './stock-summary.ts';

// The last value is the expected count. With a threshold of 2, 6 - 5 leaves 1 piece, which is low,
// while 8 - 5 leaves 3, which is enough. A stock of -1 is out whatever the threshold.
it.each([
  ['none left but what is reserved', { qtyCache: 5, reservedQtyCache: 5, alertThreshold: 2 }, 1],
  ['fewer than the shop wants', { qtyCache: 6, reservedQtyCache: 5, alertThreshold: 2 }, 1],
  ['enough', { qtyCache: 8, reservedQtyCache: 5, alertThreshold: 2 }, 0],
  ['one, and no threshold', { qtyCache: 1 }, 0],
  ['more used than there were', { qtyCache: -1, alertThreshold: -5 }, 1],
  ['not counted', { trackStock: false }, 0],
  ['not sold any more', { isActive: false }, 0],
  ["another shop's", { tenantId: 'other' }, 0],
])('%s', async (_name, part, count) => {
  const db = testDatabase();
  await db.run(someRow(parts, { id: 'p', name: 'Écran', ...part }));
  expect(await countLowStock(db, { tenantId: 'shop' })).toBe(count);
});

it('lists what to order first', async () => {
  const db = testDatabase();
  // Each pair is stock and threshold. `a` and `d` are out and come first, then `c` at 1/4 before
  // `b` at 3/4; `e` has more than its threshold. The limit of 3 cuts `b` off, but the count still
  // includes it.
  const stock = { a: [0, 9], b: [3, 4], c: [1, 4], d: [-1, 0], e: [5, 4], sample: [0, 5] };
  for (const [id, [qtyCache, alertThreshold]] of Object.entries(stock)) {
    await db.run(someRow(parts, { id, qtyCache, alertThreshold }));
  }
  await writeState(db, 'onboarding.sample_ids', '{"parts":["sample"]}');
  const low = await readLowStock(withoutSample(db), someViewer({ seesCosts: false }), 3);
  expect(low.rows.map(({ id }) => id).join(' ')).toBe('a d c');
  expect(low.count).toBe(4);
});

it('sums up the stock, without its cost while pieces are there that nobody knows the cost of, or not to be seen', async () => {
  const db = testDatabase();
  const add = (id: string, part: PartialRow<typeof parts>) =>
    db.run(someRow(parts, { id, avgCost: null, ...part }));
  await add('a', { qtyCache: 3, buyPrice: 10, sellPrice: 20 });
  await add('gone', { qtyCache: 0, buyPrice: null });
  await add('b', { qtyCache: -3, buyPrice: 10, sellPrice: 20 });
  await add('service', { trackStock: false, qtyCache: 9, buyPrice: null, sellPrice: 5 });
  await add('old', { isActive: false, qtyCache: 9, buyPrice: 10, sellPrice: 20 });
  const viewer = someViewer();
  // Only `a` has worth: 3 × 20 = 60 for sale and 3 × 10 = 30 in cost. The inactive part is not
  // counted, and `gone` and `b` are out.
  const figures = { partCount: 4, saleValue: 60, lowCount: 0, outCount: 2 };
  for (const method of ['lastPurchase', 'weightedAverage'] as const) {
    expect(await readStockSummary(db, viewer, method)).toEqual({ ...figures, costValue: 30 });
  }
  const cashier = { ...viewer, seesCosts: false };
  expect(await readStockSummary(db, cashier, 'lastPurchase')).toEqual({ ...figures, costValue: null });
  // One piece without a known cost is enough to make the whole cost null, rather than a sum that
  // is too low.
  await db.run(sql`UPDATE ${parts} SET qty_cache = 1 WHERE id = 'gone'`);
  expect(await readStockSummary(db, viewer, 'lastPurchase')).toMatchObject({ costValue: null });
});
