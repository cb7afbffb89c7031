/*
 * Swaps the session under a subscribed `shopQuery` to check which changes make it drop its data.
 */
import { expect, it } from 'vitest';
import { type SyncSession, syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { Container, override, state } from '#core/providers/index.ts';
import { shopQuery } from '#core/shop/shop-query.ts';

it('keeps what it has read while the member goes to another branch, not when another shop opens', async () => {
  const session = state<SyncSession>('session', () => ({ tenantId: 'a', userId: 'amel', branchId: 'alger' }));
  const container = new Container([
    override(syncSessionProvider, (ref) => ref.watch(session)),
    override(appDatabaseProvider, testDatabase),
  ]);
  const shop = shopQuery('shop', '', async (_, { tenantId }) => tenantId);
  container.subscribe(shop, () => {});
  // The load is asynchronous, so the first result is polled for.
  await expect.poll(() => container.read(shop)).toEqual({ status: 'data', data: 'a' });
  container.set(session, (now) => ({ ...now, branchId: 'oran' }));
  // Read at once, without polling: a fall back to `loading` after the change of branch would fail
  // here.
  expect(container.read(shop)).toEqual({ status: 'data', data: 'a' });
  container.set(session, (now) => ({ ...now, tenantId: 'b' }));
  // The data of shop `a` must be gone immediately, before anything has been read for `b`.
  expect(container.read(shop)).toEqual({ status: 'loading' });
});
