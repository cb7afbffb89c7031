/*
 * Runs the session actions against a test database and compares the session on the screen with the
 * one that a restart would read. Two tests start several actions without waiting in between, since
 * the controller queues them and the order of the calls decides the outcome. The others go step by
 * step through refusals and a change of shop. A new container with amel signed in precedes each
 * test.
 */
import { beforeEach, expect, it } from 'vitest';
import { ApiError } from '#core/api/api-error.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { Container, override } from '#core/providers/index.ts';
import { countUnsyncedWork, ShopSwitchBlocked } from '#core/sync/local-shop-data.ts';
import { enqueue } from '#core/sync/outbox.ts';
import { deviceUserListProvider } from './device-users.ts';
import { localWipeProvider } from './local-wipe.ts';
import { currentSessionProvider } from './session.ts';
import { type SessionActions, sessionActionsProvider } from './session-controller.ts';
import { sessionStoresProvider } from './session-stores.ts';
import { someSession } from './some-session.ts';

let container: Container;
let actions: SessionActions;
const amel = someSession({ id: 'amel' });
const karim = someSession({ id: 'karim' });

/** The access token on the screen and the one that a restart would find. */
async function tokens(): Promise<(string | undefined)[]> {
  const stored = await container.read(sessionStoresProvider).readSession();
  return [container.read(currentSessionProvider)?.accessToken, stored?.accessToken];
}

beforeEach(async () => {
  container = new Container([override(appDatabaseProvider, () => testDatabase())]);
  // Reading this provider starts the restore, which the sign-in doesn't wait for. If the sign-in
  // is faster, the restore finds the status no longer `loading` and leaves the session alone.
  actions = container.read(sessionActionsProvider);
  await actions.signIn(amel);
});

it('leaves nobody signed in, whatever comes for the session while it ends', async () => {
  // The queue runs these in the order of the calls: the first renewal is stored, the sign-out
  // clears it, and the late renewal then finds no session and returns.
  const renewal = actions.replaceTokens(amel, { accessToken: 'renewed' });
  const end = actions.signOut('none');
  const late = actions.replaceTokens(amel, { accessToken: 'late' });
  const change = actions.updateUser(amel, { name: 'Amel' });
  await Promise.all([renewal, end, late, change]);
  expect(await tokens()).toEqual([undefined, undefined]);
});

it('keeps the member who takes over, whatever comes for the one before', async () => {
  // `allSettled`, because the second sign-in must fail: it names amel's session as the one to
  // follow, and karim's is open by the time its turn comes.
  const [, signInAgain] = await Promise.allSettled([
    actions.signIn(karim),
    actions.signIn({ ...amel, accessToken: 'again' }, undefined, amel),
    actions.replaceTokens(amel, { accessToken: 'renewed' }),
    actions.updateUser(amel, { phone: '+213555000000' }),
  ]);
  expect(signInAgain.status).toBe('rejected');
  expect(await tokens()).toEqual(['karim', 'karim']);
  // `signIn` sets an `opener` key, here undefined, which `toEqual` disregards.
  expect(container.read(currentSessionProvider)).toEqual(karim);
  // Each member can sign in offline with their own number.
  const users = await container.read(deviceUserListProvider).load();
  // The late `updateUser` misses the open session but still reaches amel's record in the list.
  expect(users.map(({ user }) => user.phone)).toEqual(['+213555000000', '+karim']);
});

it('stays signed in when the server refuses what the session has replaced', async () => {
  await actions.replaceTokens(amel, { accessToken: 'renewed' });
  // This refusal carries the replaced token while the session holds `renewed`, so it is ignored.
  // The next one carries the current token and ends the session.
  await actions.refused(amel, new ApiError('unauthenticated', 'unauthenticated'));
  expect(await tokens()).toEqual(['renewed', 'renewed']);
  await actions.refused(
    { ...amel, accessToken: 'renewed' },
    new ApiError('unauthenticated', 'unauthenticated'),
  );
  expect(await tokens()).toEqual([undefined, undefined]);
});

it('lets a device with work of a deleted shop into another, which asks what becomes of it', async () => {
  const other = { ...karim, tenant: { id: 'other', name: 'Autre' } };
  const said = { entity: 'expenses', entityId: 'taxi', op: 'update', changes: {}, userId: 'amel' } as const;
  const database = container.read(appDatabaseProvider);
  // The unsent change belongs to amel's shop, which claimed the local data when she signed in.
  await enqueue(database, { ...said, serverTime: 0, now: 0 });
  await actions.signOut('none');
  // The last sign-out reason is `none`, so nothing marks the shop as deleted and its unsent work
  // blocks the other one.
  await expect(actions.signIn(other)).rejects.toThrow(ShopSwitchBlocked);
  await actions.signIn(amel);
  await actions.signOut('shopDeleted');
  // The first round gets in because the stored sign-out reason is `shopDeleted`. That sign-in
  // resets the reason to `none`, so the second round relies on `deleted_shop`, still set in
  // `localWipeProvider`. The unsent change must survive both rounds, as the member has yet to
  // decide about it.
  for (let attempt = 0; attempt < 2; attempt++) {
    await actions.signIn(other);
    expect(container.read(currentSessionProvider)?.tenant.id).toBe('other');
    expect(container.read(localWipeProvider)).toEqual({ reason: 'deleted_shop' });
    expect(await countUnsyncedWork(database)).toMatchObject({ changes: 1 });
    await actions.signOut('none');
  }
});
