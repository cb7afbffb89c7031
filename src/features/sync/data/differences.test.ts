import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { differencesOf } from './differences.ts';

it('tells what somebody wrote and what stands instead, by record where there are several', async () => {
  const { db, writer } = testWriter();
  const [amel, karim] = await writer.transaction(async (tx) => [
    await tx.asServerData().create(customers, { name: 'Amel', city: 'Alger' }),
    await tx.asServerData().create(customers, { name: 'Karim' }),
  ]);
  await writer.transaction(async (tx) => {
    await tx.update(customers, amel!, { city: 'Oran', notes: '', searchName: 'amel' });
    await tx.update(customers, karim!, { notes: 'VIP' });
  });
  await db.run(sql`UPDATE ${customers} SET city = 'Alger', notes = NULL`);
  const operations = await db.all(sql`SELECT * FROM ${outboxOps} ORDER BY seq`, outboxOps);
  expect(await differencesOf(db, operations)).toMatchObject([
    { record: 'Amel', field: 'city', given: 'Oran', standing: 'Alger' },
    { record: 'Karim', field: 'notes', given: 'VIP', standing: null },
  ]);
});

it('names the parts of a delivery, and tells which expense somebody has deleted', async () => {
  const { db, writer } = testWriter();
  const [screen, battery, taxi] = await writer.transaction(async (tx) => {
    const server = tx.asServerData();
    const spent = { category: 'other', amount: 70_000, currency: 'DZD', method: 'cash', spentAt: 1 } as const;
    return [
      await server.create(parts, { name: 'Écran', sku: 'E-1' }),
      await server.create(parts, { name: 'Batterie', sku: 'B-1' }),
      await server.create(expenses, { ...spent, note: 'Taxi' }),
    ];
  });
  await writer.transaction(async (tx) => {
    for (const partId of [screen!, battery!])
      await tx.create(stockMovements, { partId, type: 'purchase', qty: 5, occurredAt: 1 });
    await tx.delete(expenses, taxi!);
  });
  await db.run(sql`DELETE FROM ${stockMovements}`);
  const operations = await db.all(sql`SELECT * FROM ${outboxOps} ORDER BY seq`, outboxOps);
  const found = await differencesOf(db, operations);
  expect(found.map(({ record, field, given }) => [record, field, given])).toEqual([
    ['Écran', 'qty', 5],
    ['Batterie', 'qty', 5],
    [undefined, 'amount', 70_000],
    [undefined, 'method', 'cash'],
    [undefined, 'note', 'Taxi'],
  ]);
});
