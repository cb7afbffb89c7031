import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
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
