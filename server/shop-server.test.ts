/*
 * Runs the shop's server together with app devices or plain requests, and checks the rules that
 * only show between the two: syncing, forced updates, allowed origins and the size limit. Each
 * test starts its own shop through testShop, so no state passes from one to the next.
 */
import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { whoAmI } from '#core/api/who-am-i.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { asStored } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { appUpdateProvider } from '#core/update/app-update.ts';
import type { AppUpdate } from './http/app-version.ts';
import { testShop } from './testing/test-shop.ts';

it('brings what one device did to another, also what this version does not know', async () => {
  // The cast to object hides the field from the type checker, which lets create take a column that
  // its types do not list.
  const ofLaterVersion = { type: 'association' } as object;
  const shop = await testShop();
  const counter = shop.newDevice();
  const bench = shop.newDevice();
  await shop.signIn(counter, 'owner');
  await shop.signIn(bench, 'technician');
  await counter.read(syncWriterProvider).create(customers, { name: 'Yasmine', ...ofLaterVersion });
  // One after the other and in this order: the counter must have sent its customer before the
  // bench asks for changes.
  for (const device of [counter, bench]) await device.read(syncEngineProvider).requestSync();
  const found = await bench
    .read(appDatabaseProvider)
    .all(sql`SELECT * FROM ${customers}`, asStored(customers));
  expect(found).toMatchObject([{ name: 'Yasmine', ...ofLaterVersion }]);
  await Promise.all([counter, bench].map((device) => device.read(syncEngineProvider).stop()));
});

it('stops an app that is too old, until the server itself serves it again', async () => {
  // The server reads this variable through a function, so the test can change the answer while the
  // shop is running. Signing in happens before the update is required.
  let update: AppUpdate = { kind: 'none' };
  const shop = await testShop(() => update);
  const device = shop.newDevice();
  await shop.signIn(device, 'technician');
  update = { kind: 'required', minVersion: '2.0', downloadUrl: 'https://example.com' };
  await expect(device.read(apiClientProvider).call({ path: '/api/v1/me' })).rejects.toMatchObject({
    kind: 'updateRequired',
    body: { meta: { min_version: '2.0' } },
  });
  update = { kind: 'none' };
  // The outcome of the call does not matter, only what the app concludes from it, so errors are
  // swallowed.
  const ask = async () => {
    await device
      .read(apiClientProvider)
      .call(whoAmI)
      .catch(() => {});
    return device.read(appUpdateProvider).kind;
  };
  // A successful answer from something in between, which is not the server itself, must not lift
  // the block.
  await shop.behind(
    () => (response) => response.end('{"status":"ok"}'),
    async () => expect(await ask()).toBe('required'),
  );
  expect(await ask()).toBe('none');
});

it.each([
  ['http://localhost:5173', 204, 'http://localhost:5173'],
  ['https://example.com', 204, null],
])('is open to pages of this machine alone: %s', async (origin, status, allowed) => {
  const { address } = await testShop();
  const headers = {
    origin,
    'access-control-request-method': 'PUT',
    'access-control-request-headers': 'x-device-id',
  };
  const asked = await fetch(`${address}/api/v1/me/pin`, { method: 'OPTIONS', headers });
  expect([asked.status, asked.headers.get('access-control-allow-origin')]).toEqual([status, allowed]);
  // An allowed origin gets as far as the session check and fails there with 401, while a foreign
  // one is turned away with 403.
  const sent = await fetch(`${address}/api/v1/auth/logout`, { method: 'POST', headers: { origin } });
  expect(sent.status).toBe(allowed ? 401 : 403);
});

it('reads no request that is larger than any app sends', async () => {
  const { address } = await testShop();
  const body = Buffer.alloc(33 * 1_048_576, ' ');
  const answer = await fetch(`${address}/api/v1/auth/login`, { method: 'POST', body });
  expect(await answer.json()).toMatchObject({ code: 'upload_too_large', status: 413 });
});
