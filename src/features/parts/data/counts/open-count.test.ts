/*
 * Fills a test database with one part for each reason to be emptied or spared, then asks three
 * counts how many parts they will empty. Two of the counts overlap in one branch and must answer
 * as one; the third runs in another branch.
 */
import { expect, it } from 'vitest';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { someRow } from '#core/db/test-database.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { countPartsToEmpty } from './open-count.ts';

it('says how many parts a count will empty: those in its branch that nobody has counted', async () => {
  const { db } = testWriter();
  const inCentre = { branchQtyCache: '{"centre":3}', qtyCache: 3 };
  const found = (inventoryCountId: string, partId: string) =>
    someRow(inventoryCountLines, {
      id: partId,
      inventoryCountId,
      partId,
      expectedQty: 3,
      countedQty: 3,
      difference: 0,
    });
  // Only `forgotten` is left to empty. `elsewhere` has nothing in `centre`, `retired` is inactive,
  // and the 3 pieces of `delivered since` all came at 5, after the count began at 1.
  await db.batch([
    ...['forgotten', 'counted', 'counted beside'].map((id) => someRow(parts, { id, ...inCentre })),
    someRow(parts, { id: 'elsewhere', branchQtyCache: '{"est":3}', qtyCache: 3 }),
    someRow(parts, { id: 'delivered since', ...inCentre }),
    someRow(stockMovements, {
      id: 'delivery',
      partId: 'delivered since',
      branchId: 'centre',
      type: 'purchase',
      qty: 3,
      occurredAt: 5,
    }),
    someRow(parts, { id: 'retired', ...inCentre, isActive: false }),
    // Two devices started this count without a connection.
    someRow(inventoryCounts, { id: 'office', branchId: 'centre', startedAt: 1, zeroUncounted: true }),
    someRow(inventoryCounts, { id: 'bench', branchId: 'centre', startedAt: 2 }),
    someRow(inventoryCounts, { id: 'est', branchId: 'est', startedAt: 2 }),
    found('office', 'counted'),
    found('bench', 'counted beside'),
  ]);
  const toEmpty = (countId: string) => countPartsToEmpty(db, someViewer(), countId);
  // `bench` did not ask for emptying itself, but shares the answer of `office`. `est` stands alone
  // and leaves uncounted parts as they are, hence undefined instead of 0.
  expect([await toEmpty('office'), await toEmpty('bench'), await toEmpty('est')]).toEqual([1, 1, undefined]);
});
