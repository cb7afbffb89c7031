/*
 * Checks that writes are measured against their author's rights within the transaction that makes
 * them. One author lacks a permission and the other has them all, which separates a missing right
 * from a column closed to everybody.
 */
import { expect, it } from 'vitest';
import type { Permission } from '#core/auth/permissions.ts';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { someRow } from '#core/db/test-database.ts';
import { testWriter } from '../test-writer.ts';

it('asks for a right to what becomes another value, and leaves nothing of what somebody may not do', async () => {
  const held: Permission[] = ['quotes.manage', 'customers.manage'];
  const may = (permission: Permission) => held.includes(permission);
  const member = { userIds: ['amel'], may, highestDiscount: undefined, statusTargets: undefined };
  const { db, writer } = testWriter({ author: () => member });
  await db.run(someRow(quotes, { id: 'quote', priceTier: 'wholesale' }));
  // The tier equals the stored one, so only the note counts as new and no right to price tiers is
  // needed. This is the one operation left in the outbox at the end.
  await writer.update(quotes, 'quote', { priceTier: 'wholesale', note: 'Urgent' });

  // The customer alone would be allowed. The new tier is not retail and its right is not held, so
  // both writes are undone.
  const offerMore = writer.transaction(async (tx) => {
    await tx.create(customers, { name: 'Amel' });
    await tx.update(quotes, 'quote', { priceTier: 'semi_wholesale' });
  });
  await expect(offerMore).rejects.toMatchObject({ name: 'NoLongerAllowed' });
  expect(await db.all(sql`SELECT * FROM ${customers}`, customers)).toEqual([]);
  expect(await db.all(sql`SELECT * FROM ${outboxOps}`, outboxOps)).toHaveLength(1);
});

it('tells whoever adds a button, and forgot its right, which column that is about', async () => {
  // With every permission granted, only a closed column can still cause a refusal.
  const owner = { userIds: ['amel'], may: () => true, highestDiscount: undefined, statusTargets: undefined };
  const { db, writer } = testWriter({ author: () => owner });
  await db.run(someRow(expenses, { id: 'taxi', category: 'transport', amount: 50_000 }));
  const change = writer.update(expenses, 'taxi', { reference: 'Reçu 12' });
  await expect(change).rejects.toThrow('writing-rights.ts lets nobody update expenses (reference)');
});
