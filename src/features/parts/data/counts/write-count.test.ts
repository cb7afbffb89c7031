/*
 * Runs a count through its life on a test database: start, record, close, and read the result.
 * Each test gets its setup from `countOf`, which stores one part and opens a count that leaves
 * uncounted parts alone. The writes go through `writer.transaction`, and the lines are then read
 * back from the same database.
 */
import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import type { PartialRow } from '#core/db/table.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { parts } from '#core/db/tables/parts.ts';
import { someRow } from '#core/db/test-database.ts';
import { update } from '#core/db/write.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { PartNotStocked } from '../stock/move-stock.ts';
import { readCountResult } from './open-count.ts';
import { type Counted, CountNotOpen, closeCount, recordCounted, startCount } from './write-count.ts';

/**
 * Without a `branchId` the expected stock comes from `qtyCache`, otherwise from the branch's entry
 * in `branchQtyCache`.
 */
async function countOf(branchId: string | undefined, part: PartialRow<typeof parts>) {
  const { db, writer } = testWriter({ branchId });
  await db.run(someRow(parts, { id: 'écran', name: 'Écran', ...part }));
  const countId = await writer.transaction(startCount, false);
  return {
    db,
    writer,
    countId,
    count: (counted: Counted) => writer.transaction(recordCounted, { countId, partId: 'écran', counted }),
    lines: () => db.all(sql`SELECT * FROM ${inventoryCountLines}`, inventoryCountLines),
  };
}

it('adds up what is scanned, takes what is typed, and compares it with the stock at the start', async () => {
  const { db, count, lines } = await countOf(undefined, { qtyCache: 4 });
  expect(await count({ more: 1 })).toBe(1);
  // The stock changes after the first scan. The line keeps the 4 it expected then, so the typed
  // total of 7 gives a difference of 3, not -2.
  await db.run(update(parts, { qtyCache: 9 }, sql`1`));
  expect(await count({ more: 1 })).toBe(2);
  expect(await count({ total: 7 })).toBe(7);
  expect(await lines()).toMatchObject([{ expectedQty: 4, countedQty: 7, difference: 3 }]);
  await count({ total: 0 });
  // 0 - 1 would be negative, so the call throws before it writes and the line stays at 0.
  await expect(count({ more: -1 })).rejects.toThrow(RangeError);
  expect(await lines()).toMatchObject([{ countedQty: 0 }]);
});

// Fractions are cut off, and a missing branch or unreadable JSON means 0. The `qtyCache` of 9 is
// not used as a fallback.
it.each([
  ['{"centre":4}', 4],
  ['{"centre":4.7}', 4],
  ['{"est":4}', 0],
  ['?', 0],
])('expects what the branch has: %s', async (branchQtyCache, expectedQty) => {
  const { count, lines } = await countOf('centre', { qtyCache: 9, branchQtyCache });
  await count({ more: 1 });
  expect(await lines()).toMatchObject([{ expectedQty }]);
});

it('has one count under way, and leaves a closed one alone', async () => {
  const { writer, count, countId } = await countOf('centre', {});
  // The open count is returned as it is; the `true` passed here has no effect on it.
  expect(await writer.transaction(startCount, true)).toBe(countId);
  await writer.transaction(closeCount, countId, 'completed');
  await expect(count({ more: 1 })).rejects.toThrow(CountNotOpen);
  // A closed count cannot be closed again, not even with another status.
  await expect(writer.transaction(closeCount, countId, 'cancelled')).rejects.toThrow(CountNotOpen);
  expect(await writer.transaction(startCount, true)).not.toBe(countId);
});

// The count was started without emptying, so only the line decides: 4 - 4 = 0 corrects nothing, 5
// - 4 = 1 does.
it.each([
  [4, false],
  [5, true],
])('announces corrections only where a stock of 4 differs: %i', async (total, corrects) => {
  const { db, writer, countId, count } = await countOf('centre', { branchQtyCache: '{"centre":4}' });
  await count({ total });
  await writer.transaction(closeCount, countId, 'completed');
  expect(await readCountResult(db, countId)).toEqual({ status: 'completed', corrects });
});

it('counts no part whose stock is not tracked', async () => {
  const { count } = await countOf('centre', { trackStock: false });
  await expect(count({ more: 1 })).rejects.toThrow(PartNotStocked);
});
