/*
 * Follows one member's draft through two branches of a shop. The draft stays with the branch in
 * which it was saved, and moves to the present one when its own is closed. Everything is kept in
 * memory, and the database and preferences are created outside the container so that the test can
 * change and inspect them directly.
 */
import { expect, it } from 'vitest';
import { sessionControllerProvider, workingBranchProvider } from '#core/auth/session.ts';
import { someSession } from '#core/auth/some-session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { branches } from '#core/db/tables/branches.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { update } from '#core/db/write.ts';
import {
  fileStoreProvider,
  preferencesStoreProvider,
  secureStoreProvider,
} from '#core/device/capabilities.ts';
import { Container, override } from '#core/providers/index.ts';
import { memoryFileStore } from '#platform/file-store.ts';
import { memoryPreferencesStore } from '#platform/preferences-store.ts';
import { memorySecureStore } from '#platform/secure-store.ts';
import { memberDraftStore } from './member-draft-store.ts';

it('keeps what was begun in a branch for that branch, until it is closed', async () => {
  const db = testDatabase();
  const preferences = memoryPreferencesStore();
  const container = new Container([
    override(appDatabaseProvider, () => db),
    override(preferencesStoreProvider, () => preferences),
    override(fileStoreProvider, () => memoryFileStore()),
    override(secureStoreProvider, () => memorySecureStore()),
  ]);
  const session = someSession({ id: 'karim', branchIds: ['alger', 'oran'] });
  container.set(sessionControllerProvider, { status: 'signedIn', session });
  const provider = memberDraftStore<object>('parts.delivery_draft', {
    encode: (form) => form,
    decode: (stored) => stored,
  });
  // The store is tied to the branch that is set when it is read, so each change of branch needs a
  // new read. Without a session the provider gives undefined, so signing in has to come first.
  const workIn = (branchId: string) => {
    container.set(workingBranchProvider, { tenantId: 'shop', userId: 'karim', branchId });
    return container.read(provider)!;
  };
  // The rows must exist: while no branch is known, `load` takes over no draft and `elsewhere`
  // finds none.
  await db.batch(['alger', 'oran'].map((id) => someRow(branches, { id, tenantId: 'shop', name: id })));
  const batteries = { batteries: 7 };

  await workIn('oran').save(batteries);
  const alger = workIn('alger');
  // Nothing is stored under the key of alger, and oran is still open, so its draft is reported but
  // not taken.
  expect([await alger.load(), await alger.elsewhere?.()]).toEqual([undefined, 'oran']);
  expect(await workIn('oran').load()).toEqual(batteries);

  await db.run(update(branches, { isActive: false }, sql`id = 'oran'`));
  expect(await workIn('alger').load()).toEqual(batteries);
  // Taking over saves the draft under the present branch before it removes the former one, which
  // leaves a single key.
  expect(preferences.keys()).toEqual(['parts.delivery_draft.shop.karim.alger']);
});
