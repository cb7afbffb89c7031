/*
 * Follows one member through the closing and reopening of branches, with a test database behind
 * the real providers. Each step changes `is_active`, then polls until the watch has reacted, since
 * it hears of the change through a live query. `now` pairs the branch they work in with the notice
 * they get.
 */
import { expect, it } from 'vitest';
import { sessionControllerProvider, syncSessionProvider } from '#core/auth/session.ts';
import { someSession } from '#core/auth/some-session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { branches } from '#core/db/tables/branches.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { update } from '#core/db/write.ts';
import { Container, override } from '#core/providers/index.ts';
import { closedBranchProvider, closedBranchWatchProvider } from './closed-branch.ts';
import { workableBranchesProvider } from './workable-branches.ts';

it('moves a member out of a closed branch and tells them, until one of theirs opens again', async () => {
  const db = testDatabase();
  const container = new Container([override(appDatabaseProvider, () => db)]);
  const session = someSession({ id: 'karim', branchIds: ['o', 'a'] });
  container.set(sessionControllerProvider, { status: 'signedIn', session });
  // Reading the service starts it; without this nothing would listen for closed branches.
  container.read(closedBranchWatchProvider);
  const now = () => [container.read(syncSessionProvider)?.branchId, container.read(closedBranchProvider)];
  const setOpen = (id: string, isActive: boolean) => db.run(update(branches, { isActive }, sql`id = ${id}`));

  // Nothing has arrived yet.
  expect(now()).toEqual(['o', undefined]);
  await db.batch([
    someRow(branches, { id: 'o', name: 'Oran' }),
    someRow(branches, { id: 'a', name: 'Alger' }),
    someRow(branches, { id: 'b', name: 'Blida' }),
  ]);
  // Blida is not among the member's `branchIds`, so two of the three remain. Waiting here lets the
  // watch see Oran open before it closes.
  await expect.poll(() => container.read(workableBranchesProvider).data).toHaveLength(2);
  expect(now()).toEqual(['o', undefined]);
  await setOpen('o', false);
  await expect.poll(now).toEqual(['a', { userId: 'karim', name: 'Oran', next: 'Alger' }]);
  await setOpen('a', false);
  // No branch is left to move to, so the notice has no `next`.
  await expect.poll(now).toEqual([undefined, { userId: 'karim', name: 'Alger' }]);
  await setOpen('o', true);
  await expect.poll(now).toEqual(['o', undefined]);
});
