import { expect, it } from 'vitest';
import { branches } from '#core/db/tables/branches.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { insert } from '#core/db/write.ts';
import { listBranches } from './workable-branches.ts';

it('lists the branches that a member may work in, the main one first', async () => {
  const db = testDatabase();
  const branch = { tenantId: 'shop', createdAt: 1, updatedAt: 1 };
  await db.batch([
    insert(branches, { ...branch, id: 'b', name: 'Blida' }),
    insert(branches, { ...branch, id: 'a', name: 'Alger' }),
    insert(branches, { ...branch, id: 'o', name: 'Oran', isDefault: true }),
    insert(branches, { ...branch, id: 'closed', name: 'Annaba', isActive: false }),
    insert(branches, { ...branch, id: 'other', name: 'Sétif', tenantId: 'other' }),
  ]);
  const ids = async (branchIds?: string[]) =>
    (await listBranches(db, { tenantId: 'shop', branchIds })).map(({ id }) => id);
  expect(await ids()).toEqual(['o', 'a', 'b']);
  expect(await ids(['b', 'closed', 'o'])).toEqual(['o', 'b']);
});
