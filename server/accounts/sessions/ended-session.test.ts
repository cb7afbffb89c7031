/*
 * Checks how a device ends a session that the server no longer accepts, above all when the device
 * had no connection at the time. The tests sign members in while online, break the line with
 * `cut`, act locally or from a second device, and restore it with `reconnect`. A device learns
 * what happened from its next request, so `call` or a watch has to follow before the state is
 * checked. The checks poll, because the session ends some time after the answer arrives.
 */
import { expect, it, vi } from 'vitest';
import { apiBaseUrlProvider, apiClientProvider } from '#core/api/api-client-provider.ts';
import { ApiError } from '#core/api/api-error.ts';
import { changePassword } from '#core/auth/change-password.ts';
import { deviceUserListProvider } from '#core/auth/device-users.ts';
import { localWipeProvider } from '#core/auth/local-wipe.ts';
import { signInOfflineByPassword } from '#core/auth/offline-sign-in.ts';
import { rememberPin } from '#core/auth/remember-pin.ts';
import { currentSessionProvider, sessionControllerProvider } from '#core/auth/session.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { shutOutWatchProvider } from '#core/auth/shut-out-watch.ts';
import { signOutOfDevice } from '#core/auth/sign-out.ts';
import type { Container } from '#core/providers/index.ts';
import { accountApiProvider } from '#features/account/data/account-api.ts';
import { deleteAccount } from '#features/account/data/delete-account.ts';
import { sampleStaff } from '../../sample/sample-shops.ts';
import { type TestShop, testShop } from '../../testing/test-shop.ts';

const { owner, cashier, technician } = sampleStaff;

// Both members sign in on the counter first, because signing in offline relies on what the device
// has kept of them. The cashier shows that only the owner's old password is forgotten, not
// everybody's.
it('lets nobody in with a password that was changed elsewhere, also once the line is cut', async () => {
  const shop = await testShop();
  const [counter, phone] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(counter, 'cashier');
  await shop.signIn(counter, 'owner');
  await shop.signIn(phone, 'owner');
  await changePassword(phone, 'quite another one', { current_password: owner.password });
  // The counter still holds the owner's session from before the change. This request is how it
  // finds out that the session is over.
  await call(counter);
  await expect.poll(() => counter.read(sessionControllerProvider).status).toBe('signedOut');

  cut(counter);
  await expect(signInOfflineByPassword(counter, owner.phone, owner.password)).rejects.toThrow();
  await signInOfflineByPassword(counter, cashier.phone, cashier.password);
  expect(counter.read(currentSessionProvider)?.user.id).toBe(cashier.id);
});

it('ends what an old password has opened without a connection, once there is one', async () => {
  const shop = await testShop();
  const [counter, phone] = [shop.newDevice(), shop.newDevice()];
  // Leaves both members known to the counter but signed out, so each can come back there without a
  // connection.
  for (const member of ['technician', 'cashier'] as const) {
    await shop.signIn(counter, member);
    await signOutOfDevice(counter);
  }
  await shop.signIn(phone, 'cashier');
  await changePassword(phone, 'quite another one', { current_password: cashier.password });
  cut(counter);
  // Succeeds with the old password, since the counter has not heard of the change. The session
  // lasts only until the first request after the line is back.
  await signInOfflineByPassword(counter, cashier.phone, cashier.password);
  reconnect(counter, shop);
  await call(counter);
  await expect
    .poll(() => counter.read(sessionControllerProvider))
    .toEqual({ status: 'signedOut', reason: 'passwordChanged' });

  // Whose password is still the same goes on, also with a PIN that they have changed here.
  const session = await shop.signIn(counter, 'technician');
  const version = await counter.read(accountApiProvider).setPin('9173', technician.password);
  // Stores the new PIN with the version that the server gave for it, so that the change made here
  // is not taken for one made elsewhere.
  await rememberPin(counter, session, '9173', { version });
  await signOutOfDevice(counter);
  cut(counter);
  await signInOfflineByPassword(counter, technician.phone, technician.password);
  reconnect(counter, shop);
  await call(counter);
  await counter.read(sessionActionsProvider).updateUser(counter.read(currentSessionProvider)!, {});
  expect(counter.read(currentSessionProvider)?.user.id).toBe(technician.id);
});

it('obeys an order to erase the device, whoever signed out and in again without a connection', async () => {
  const shop = await testShop();
  const [office, counter] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(office, 'owner');
  const { device } = await shop.signIn(counter, 'cashier');
  cut(counter);
  // Sent while the counter is cut off, so it can sign out and in again without knowing of the
  // order.
  await revoke(office, device.id, { scope: 'offline_access', wipe: true });
  await signOutOfDevice(counter);
  await signInOfflineByPassword(counter, cashier.phone, cashier.password);
  reconnect(counter, shop);
  // No request is made by hand here: reading the watch is enough for the counter to learn that it
  // was revoked.
  counter.read(shutOutWatchProvider);
  await expect
    .poll(() => counter.read(sessionControllerProvider))
    .toEqual({ status: 'signedOut', reason: 'deviceRevoked' });
  expect(counter.read(localWipeProvider)).toEqual({ reason: 'device_revoked' });

  // Another member cannot cancel the order to erase the device.
  await expect(shop.signIn(counter, 'technician')).rejects.toMatchObject({ code: 'device_revoked' });
  // An owner's sign-in clears the revocation and the order to erase, so this one goes through
  // where the technician's was refused.
  await shop.signIn(counter, 'owner');
});

it('erases the device of a deleted member whose answer was lost, once the server refuses them', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'cashier');
  // The spy passes calls on to the real method unless a test step replaces one. Each replacement
  // below holds for a single call.
  const answer = vi.spyOn(device.read(accountApiProvider), 'requestDeletion');
  const secret = { current_password: cashier.password };
  // The request never arrives, and the account continues to exist.
  answer.mockRejectedValueOnce(new ApiError('network', 'network_error'));
  await expect(deleteAccount(device, 'account', secret)).rejects.toThrow('network');
  // The account still exists, so the server accepts this request and the member stays signed in
  // although the deletion seemed to fail.
  await call(device);
  expect(device.read(currentSessionProvider)).toBeDefined();

  // The request arrives, but its answer gets lost.
  answer.mockImplementationOnce(async (...args) => {
    // This replacement is already used up when it runs, so the inner call reaches the real method
    // and does not come back here.
    await device.read(accountApiProvider).requestDeletion(...args);
    throw new ApiError('network', 'network_error');
  });
  await expect(deleteAccount(device, 'account', secret)).rejects.toThrow('network');
  // For the app, both attempts failed in the same way. Only the server's refusal of this request
  // tells it that the account is gone.
  await call(device);
  await expect
    .poll(() => device.read(sessionControllerProvider))
    .toEqual({ status: 'signedOut', reason: 'accountDeleted' });
  expect(device.read(localWipeProvider)).toEqual({ reason: 'device_revoked' });
  expect(await device.read(deviceUserListProvider).load()).toEqual([]);
});

/**
 * Makes any request that needs a session, so that the device hears whether the server still
 * accepts it. Failures are swallowed, because the tests look at the state that the device ends up
 * in.
 */
function call(device: Container): Promise<unknown> {
  return device
    .read(apiClientProvider)
    .call({ path: '/api/v1/me' })
    .catch(() => {});
}

function revoke(from: Container, deviceId: string, body: object): Promise<unknown> {
  return from.read(apiClientProvider).call({ method: 'DELETE', path: `/api/v1/devices/${deviceId}`, body });
}

/**
 * Points the device at a local port where no server is expected to answer, so requests fail as
 * they do without a network. What the device has stored stays in place.
 */
function cut(device: Container): void {
  device.set(apiBaseUrlProvider, 'http://127.0.0.1:9');
}

/**
 * Restores the address in the same container, so the session opened offline is the one that meets
 * the server again.
 */
function reconnect(device: Container, { address }: TestShop): void {
  device.set(apiBaseUrlProvider, address);
}
