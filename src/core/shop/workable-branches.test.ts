/*
 * Runs listBranches on a test database that also holds a closed branch and one of another tenant,
 * and checks which ids come back and in which order.
 */
import { expect, it } from 'vitest';
import { branches } from '#core/db/tables/branches.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { listBranches } from './workable-branches.ts';

it('lists the branches that a member may work in, the main one first', async () => {
  const db = testDatabase();
  await db.batch([
    someRow(branches, { id: 'b', name: 'Blida' }),
    someRow(branches, { id: 'a', name: 'Alger' }),
    someRow(branches, { id: 'o', name: 'Oran', isDefault: true }),
    someRow(branches, { id: 'closed', name: 'Annaba', isActive: false }),
    someRow(branches, { id: 'other', name: 'Sétif', tenantId: 'other' }),
  ]);
  const ids = async (branchIds?: string[]) =>
    (await listBranches(db, { tenantId: 'shop', branchIds })).map(({ id }) => id);
  expect(await ids()).toEqual(['o', 'a', 'b']);
  // The order asked for does not matter: Oran leads as the default, and the closed branch stays
  // out although it is named.
  expect(await ids(['b', 'closed', 'o'])).toEqual(['o', 'b']);
});
