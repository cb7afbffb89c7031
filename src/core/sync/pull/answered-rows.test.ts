/*
 * Stores three answers with storeAnsweredRows and reads the customers back: one for a row with
 * unsent changes, one for a new row and one for a row that is not here.
 */
import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { testWriter } from '../test-writer.ts';
import { storeAnsweredRows } from './answered-rows.ts';

it('takes over what the server answered, except for what was changed here and not sent yet', async () => {
  const { db, writer } = testWriter();
  const id = await writer.create(customers, { name: 'Amel', notes: 'Typed here' });
  const times = { created_at: '2026-01-01T10:00:00Z', updated_at: '2026-01-01T10:00:00Z' };
  await db.transaction(async (tx) => {
    // The create is still waiting in the outbox, so notes counts as unsent and 'Older' is dropped,
    // while balance_cache becomes 500.
    await storeAnsweredRows(tx, customers, [{ id, notes: 'Older', balance_cache: 500 }]);
    await storeAnsweredRows(tx, customers, [{ id: 'new', tenant_id: 'shop', name: 'Karim', ...times }]);
    await storeAnsweredRows(tx, customers, [{ id: 'elsewhere', balance_cache: 1 }], { onlyKnown: true });
  });
  const rows = await db.all(sql`SELECT * FROM ${customers} ORDER BY name`, customers);
  expect(rows).toMatchObject([
    { id, name: 'Amel', notes: 'Typed here', balanceCache: 500, localDirty: true },
    { id: 'new', name: 'Karim', localDirty: false },
  ]);
});
