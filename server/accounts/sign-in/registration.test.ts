import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { authApiProvider } from '#core/auth/auth-api.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { newId } from '#core/data/new-id.ts';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { testShop } from '../../testing/test-shop.ts';

const phone = '+213661000000';

it('opens one shop for an owner who sends the form twice', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  const api = device.read(authApiProvider);
  const ticket = await api.verifyCode(await api.requestCode(phone, 'signup'), shop.sent());
  const form = {
    owner: { otp_ticket: ticket },
    name: 'Lina',
    shopName: 'Réparation Lina',
    locale: 'fr',
  } as const;
  const key = newId();
  // After a refusal, the corrected form can use the same key.
  await expect(api.register({ ...form, pin: '1234' }, key)).rejects.toMatchObject({ kind: 'validation' });
  const first = await api.register({ ...form, pin: '2846' }, key);
  expect(await api.register({ ...form, pin: '2846' }, key)).toEqual(first);
  // A page that was loaded anew knows nothing of the first try, whose answer was lost.
  await expect(api.register({ ...form, pin: '2846' }, newId())).rejects.toMatchObject({
    code: 'phone_already_registered',
  });
  if (first.next !== 'open') throw new Error(first.next);
  await device.read(sessionActionsProvider).signIn(first.session);
  expect(first.session).toMatchObject({
    user: { isOwner: true, roles: ['owner'], hasPassword: false, branchIds: [expect.any(String)] },
    tenant: { name: 'Réparation Lina' },
  });
  expect(await device.read(apiClientProvider).call({ path: '/api/v1/me' })).toMatchObject({
    user: { phone },
  });
  // A new shop can take in repairs at once.
  await device.read(syncEngineProvider).requestSync();
  expect(await device.load(deviceCategoriesProvider)).not.toEqual([]);
  await expect(api.requestCode(phone, 'signup')).rejects.toMatchObject({ code: 'phone_already_registered' });
});
