/*
 * Follows sessions from renewal to revocation, with devices that talk to a test shop's server.
 * Some tests call the renewal endpoint by hand with `renew`, which changes the tokens on the
 * server while the device keeps its old ones, just as when an answer is lost. Others have the
 * owner's device shut another one out with `revoke`, and then watch what that device learns at its
 * next call.
 */
import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { localWipeProvider } from '#core/auth/local-wipe.ts';
import { currentSessionProvider, sessionControllerProvider } from '#core/auth/session.ts';
import { customers } from '#core/db/tables/customers.ts';
import type { Container } from '#core/providers/index.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { outboxPendingCountProvider } from '#core/sync/sync-status.ts';
import { minute, type TestShop, testShop } from '../../testing/test-shop.ts';

it('renews an expired session once, however many calls notice it, and none fails', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'technician');
  const api = device.read(apiClientProvider);
  // The access token has expired by now, so all ten calls are refused at first and would each have
  // reason to renew.
  shop.pass(15 * minute);
  const answers = await Promise.all(Array.from({ length: 10 }, () => api.call({ path: '/api/v1/me' })));
  expect(answers).toHaveLength(10);
  expect(shop.requests.filter((request) => request.includes('/auth/refresh'))).toHaveLength(1);
});

it('renews a session again when the first answer was lost, until the new tokens are used', async () => {
  const shop = await testShop();
  const { refreshToken } = await shop.signIn(shop.newDevice(), 'technician');
  expect((await renew(shop, refreshToken)).status).toBe(200);
  // The first answer is thrown away, and the old refresh token still works half an hour later
  // because the session keeps its hash as the former one. This second renewal replaces the tokens
  // of the first.
  shop.pass(30 * minute);
  const { access_token, refresh_token } = (await (await renew(shop, refreshToken)).json()) as Record<
    string,
    string
  >;
  const me = { headers: { authorization: `Bearer ${access_token}` } };
  // Using the new access token proves that it arrived and clears the former hash. That is why the
  // old refresh token fails on the next line while the new one works.
  expect((await fetch(`${shop.address}/api/v1/me`, me)).status).toBe(200);
  expect((await renew(shop, refreshToken)).status).toBe(401);
  expect((await renew(shop, refresh_token)).status).toBe(200);
});

it('tells a device that it was revoked even when its last tokens were lost', async () => {
  const shop = await testShop();
  const office = shop.newDevice();
  const phone = shop.newDevice();
  await shop.signIn(office, 'owner');
  const { device, refreshToken } = await shop.signIn(phone, 'technician');
  // The phone never sees this answer. Its access token is now unknown to the server, but its
  // refresh token still finds the session, and through it the revoked device.
  await renew(shop, refreshToken);
  await revoke(office, device.id, { scope: 'offline_access', wipe: true });
  await phone
    .read(apiClientProvider)
    .call({ path: '/api/v1/me' })
    .catch(() => {});
  await expect.poll(() => phone.read(localWipeProvider)).toEqual({ reason: 'device_revoked' });
});

it('signs a device out that the shop revoked, and has it erased when asked to', async () => {
  const shop = await testShop();
  const office = shop.newDevice();
  const counter = shop.newDevice();
  const phone = shop.newDevice();
  await shop.signIn(office, 'owner');
  const { device } = await shop.signIn(counter, 'cashier');
  const lost = await shop.signIn(phone, 'technician');
  // A mere logout leaves the counter with an ordinary ended session, while the phone is to be shut
  // out and erased.
  await revoke(office, device.id, { scope: 'logout' });
  await revoke(office, lost.device.id, { scope: 'offline_access', reason: 'Volé', wipe: true });
  // The order to erase the device also reaches one whose session has expired.
  shop.pass(24 * 60 * minute);

  // Makes any call to let the device find out, ignores its failure, and waits until the session is
  // gone before reading why.
  const outcome = async (at: typeof phone) => {
    await at
      .read(apiClientProvider)
      .call({ path: '/api/v1/me' })
      .catch(() => {});
    await expect.poll(() => at.read(currentSessionProvider)).toBeUndefined();
    return at.read(sessionControllerProvider);
  };
  expect(await outcome(counter)).toEqual({ status: 'signedOut', reason: 'sessionExpired' });
  expect(await outcome(phone)).toEqual({ status: 'signedOut', reason: 'deviceRevoked' });
  expect(phone.read(localWipeProvider)).toEqual({ reason: 'device_revoked' });

  // Only the owner can let the device in again.
  await expect(shop.signIn(phone, 'technician')).rejects.toMatchObject({ code: 'device_revoked' });
  await shop.signIn(phone, 'owner');
  // The device keeps its id when the owner lets it in, and is no longer marked as revoked.
  expect(await phone.read(apiClientProvider).call({ path: '/api/v1/me/devices' })).toMatchObject({
    data: expect.arrayContaining([
      expect.objectContaining({ id: lost.device.id, is_current: true, revoked_at: null }),
    ]),
  });
});

it('keeps what waits on a device that is shut out, and takes it once the owner signs in there', async () => {
  const shop = await testShop();
  const [office, phone] = [shop.newDevice(), shop.changedDevice()];
  await shop.signIn(office, 'owner');
  const { device } = await shop.signIn(phone, 'cashier');
  const sync = () => phone.read(syncEngineProvider).requestSync();
  const waiting = () => phone.load(outboxPendingCountProvider);
  await sync();
  // Written before the phone is shut out, because it learns of that at once and signs out.
  await phone.read(syncWriterProvider).create(customers, { name: 'Yasmine' });
  // No erasing is asked for here, so the new customer has to stay in the outbox.
  await revoke(office, device.id, { scope: 'offline_access' });
  await sync();
  await expect.poll(() => phone.read(sessionControllerProvider)).toMatchObject({ reason: 'deviceRevoked' });
  // The refused sync must neither send the change nor drop it.
  expect(await waiting()).toBe(1);
  // The cashier wrote the change, but the owner's session is the one that delivers it.
  await shop.signIn(phone, 'owner');
  await expect.poll(waiting).toBe(0);
  // Both devices are closed at the end, so that nothing of theirs keeps running after the test.
  for (const one of [office, phone]) await one.dispose();
});

/**
 * Goes past the device's API client, which would store the new tokens and renew by itself.
 */
function renew({ address }: TestShop, refreshToken: string | undefined): Promise<Response> {
  return fetch(`${address}/api/v1/auth/refresh`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ refresh_token: refreshToken }),
  });
}

function revoke(from: Container, deviceId: string, body: object): Promise<unknown> {
  return from.read(apiClientProvider).call({ method: 'DELETE', path: `/api/v1/devices/${deviceId}`, body });
}
