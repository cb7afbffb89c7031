/*
 * Checks how the payments and lines of one sale are read back, including codes that the app does
 * not know.
 */
import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { readSaleLines, readSaleTenders } from './sale-tenders.ts';

it('reads how a sale was paid, in the order of its payments, whatever codes a later version wrote', async () => {
  const db = testDatabase();
  const paid = { saleId: 's', type: 'final', method: 'cash' } as const;
  // `b` goes in before `a`, so the expected order cannot come from the order of writing. `c` is
  // deleted and must not appear.
  await db.batch([
    someRow(payments, { ...paid, id: 'b', number: 'PAY-2', amount: 200 }),
    someRow(payments, { ...paid, id: 'a', number: 'PAY-1', amount: 100 }),
    someRow(payments, { ...paid, id: 'c', number: 'PAY-3', amount: 300, deletedAt: 9 }),
    someRow(saleLines, { id: 'l', saleId: 's', name: 'Câble', qty: 2, unitPrice: 150, lineTotal: 300 }),
    sql`UPDATE ${payments} SET type = 'gift', method = 'shells' WHERE id = 'b'`,
  ]);
  // An unknown type is read as `partial` and an unknown method as null, so the payment keeps its
  // place and its amount.
  expect(await readSaleTenders(db, 'shop', 's')).toEqual([
    { id: 'a', number: 'PAY-1', amount: 100, type: 'final', method: 'cash' },
    { id: 'b', number: 'PAY-2', amount: 200, type: 'partial', method: null },
  ]);
  expect(await readSaleLines(db, 'shop', 's')).toMatchObject([{ name: 'Câble', priceTier: 'retail' }]);
});
