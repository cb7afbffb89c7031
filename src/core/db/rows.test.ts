/*
 * Checks how stored values become typed rows, by writing through the table declarations and
 * reading back with different shapes. A shape names the fields and their kinds, and may hold whole
 * tables for a join. The cases cover missing matches, NULL, unknown codes, wrapped secrets and
 * empty lists.
 */
import { expect, it } from 'vitest';
import { LockSecretValue } from '#core/data/lock-secret-value.ts';
import { boolean, integer, nullable } from './column.ts';
import { asStored, outer } from './rows.ts';
import { columnsOf, type Sql, sql } from './sql.ts';
import { pick } from './table.ts';
import { customers } from './tables/customers.ts';
import { payments } from './tables/payments.ts';
import { pendingItemSecrets } from './tables/pending-item-secrets.ts';
import { testDatabase } from './test-database.ts';
import { insert } from './write.ts';

const system = { tenantId: 't', createdAt: 1, updatedAt: 1 };

it('keeps the rows of a join apart, and gives null where an outer one has no match', async () => {
  const db = testDatabase();
  const payment = {
    ...system,
    number: 'PAY-1',
    amount: 5000,
    currency: 'DZD',
    type: 'deposit',
    receivedAt: 1,
  } as const;
  await db.batch([
    insert(customers, { ...system, id: 'c', name: 'Amel' }),
    insert(payments, { ...payment, id: 'p1', customerId: 'c', isReversed: true }),
    insert(payments, { ...payment, id: 'p2' }),
  ]);
  // Both tables have columns such as `id`, so `columnsOf` selects them under the alias that the
  // shape uses as its key. A computed column is matched by name: `half_amount` fills `halfAmount`,
  // here 5000 / 2 = 2500.
  const rows = await db.all(
    sql`SELECT ${columnsOf(payments, 'payment')}, ${columnsOf(customers, 'customer')}, payment.amount / 2 AS half_amount
        FROM ${payments} payment LEFT JOIN ${customers} customer ON customer.id = payment.customer_id ORDER BY payment.id`,
    { payment: payments, customer: outer(customers), halfAmount: integer() },
  );
  // The second payment names no customer, so the whole `customer` is null and not an object full
  // of nulls. Its `isReversed` was not given either and reads as false.
  expect(
    rows.map(({ payment, customer, halfAmount }) => [
      payment.id,
      payment.isReversed,
      customer?.name,
      halfAmount,
    ]),
  ).toEqual([
    ['p1', true, 'Amel', 2500],
    ['p2', false, undefined, 2500],
  ]);
});

it('refuses NULL where the shape has none, and reads no text as a number', async () => {
  const db = testDatabase();
  await expect(db.all(sql`SELECT NULL AS sum`, { sum: integer() })).rejects.toThrow('sum is NULL');
  // A text is accepted for a number only if it reads as one: `x` is refused here, while `7` below
  // comes back as the number 7.
  await expect(db.all(sql`SELECT 'x' AS sum`, { sum: integer() })).rejects.toThrow(
    'a text where a number belongs',
  );
  expect(
    await db.all(sql`SELECT NULL AS a, 2 AS b, '7' AS c`, {
      a: nullable(boolean()),
      b: boolean(),
      c: integer(),
    }),
  ).toEqual([{ a: null, b: true, c: 7 }]);
});

it('reads a code of a later version as the fallback, or as null without one, and leaves it stored', async () => {
  const db = testDatabase();
  const payment = { ...system, id: 'p', number: 'PAY-1', amount: 1, currency: 'DZD', receivedAt: 1 };
  // Typed as a bare object, so the compiler lets through codes that the declaration does not know.
  const later = { method: 'gift_card', type: 'tip' } as object;
  await db.run(insert(payments, { ...payment, type: 'final', ...later }));
  const all = sql`SELECT * FROM ${payments}`;
  // `type` declares a fallback and reads as `partial`, while `method` has none and becomes null.
  expect(await db.first(all, pick(payments, 'method', 'type'))).toEqual({ method: null, type: 'partial' });
  // The same row read with `asStored` still holds both unknown codes, so reading with a fallback
  // has changed nothing in the database.
  expect(await db.first(all, asStored(payments))).toMatchObject(later);
});

it('stores an unlock code as it is and gives it back wrapped', async () => {
  const db = testDatabase();
  const secret = { caseItemId: 'i', tenantId: 't', caseId: 'c', secretType: 'pin', createdAt: 1 } as const;
  await db.run(insert(pendingItemSecrets, { ...secret, secretValue: new LockSecretValue('2580') }));
  const row = await db.first(sql`SELECT * FROM ${pendingItemSecrets}`, pendingItemSecrets);
  expect(row?.secretValue.reveal()).toBe('2580');
  // Turning the row into JSON must not give the code away. Only an explicit `reveal` does.
  expect(JSON.stringify(row)).not.toContain('2580');
});

it('takes an empty list for none of them, and not for all', async () => {
  const db = testDatabase();
  await db.run(insert(customers, { ...system, id: 'c', name: 'Amel' }));
  const found = (where: Sql) =>
    db.all(sql`SELECT id FROM ${customers} WHERE ${where} LIMIT ${5}`, pick(customers, 'id'));
  // IN with an empty list is false for every row, and the name does not match either. Were the
  // empty condition taken as true, the customer would be found.
  expect(await found(sql`id IN ${[]} OR name = ${'Nadia'}`)).toEqual([]);
  // The opposite case: no id is in an empty list, so NOT IN keeps every row.
  expect(await found(sql`id NOT IN ${[]}`)).toEqual([{ id: 'c' }]);
});
