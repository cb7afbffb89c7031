/*
 * Runs registration from the SMS code to a working shop, through the app's own clients. One test
 * mixes it with an invitation to the same number, the other repeats the form under the same and
 * under a new key. Both follow the session or password afterwards, to see that the result can be
 * used.
 */
import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { authApiProvider } from '#core/auth/auth-api.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { newId } from '#core/data/new-id.ts';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { teamApiProvider } from '#features/team/data/team-api.ts';
import { testShop } from '../../testing/test-shop.ts';

/**
 * Belongs to nobody with an account when a test begins.
 */
const phone = '+213661000000';

it('opens a shop for somebody whose number another shop has only typed in, and sends them few invitations', async () => {
  const shop = await testShop();
  const [office, device] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(office, 'owner');
  const team = office.read(teamApiProvider);
  const roleId = (await team.team()).roles.find(({ name }) => name === 'cashier')!.id;
  const invited = { name: 'Lina', phone, roleId, branchIds: [], locale: 'fr', channel: 'sms' } as const;
  const { member, link } = await team.invite(newId(), invited);
  // Six at once, of which four pass. With the first invitation, that makes five.
  const again = Array.from({ length: 6 }, () => team.resendInvitation(member.id));
  const results = await Promise.allSettled(again);
  expect(results.filter(({ status }) => status === 'fulfilled')).toHaveLength(4);

  const api = device.read(authApiProvider);
  // The arguments are evaluated in order, so the code is requested before shop.sent() is read. The
  // number is only invited so far, which does not count as an account.
  const ticket = await api.verifyCode(await api.requestCode(phone, 'signup'), shop.sent());
  const own = { name: 'Lina', shopName: 'Réparation Lina', locale: 'fr' } as const;
  const password = 'atelier-lina';
  const answer = await api.register({ owner: { otp_ticket: ticket }, ...own, password }, newId());
  // Registration admits just the new owner's own record, so no choice of shops comes up yet.
  expect(answer.next).toBe('open');
  // The invitation still holds. With it, they work in both shops.
  await fetch(link, { method: 'POST', body: new URLSearchParams({ password }) });
  // The same password now fits an account in each shop, so the sign-in has to ask which one to
  // open.
  expect((await api.loginWithPassword(phone, password)).next).toBe('chooseShop');
});

it('opens one shop for an owner who sends the form twice', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  const api = device.read(authApiProvider);
  const ticket = await api.verifyCode(await api.requestCode(phone, 'signup'), shop.sent());
  // There is no password here: a PIN is enough when a ticket proves the number.
  const form = {
    owner: { otp_ticket: ticket },
    name: 'Lina',
    shopName: 'Réparation Lina',
    locale: 'fr',
  } as const;
  const key = newId();
  // After a refusal, the corrected form can use the same key.
  await expect(api.register({ ...form, pin: '1234' }, key)).rejects.toMatchObject({ kind: 'validation' });
  // The refused PIN did not cost the ticket, so the same one works here.
  const first = await api.register({ ...form, pin: '2846' }, key);
  // By now the number has an account and a fresh run would be refused. The equal answer therefore
  // comes from the repeated key.
  expect(await api.register({ ...form, pin: '2846' }, key)).toEqual(first);
  // A page that was loaded anew knows nothing of the first try, whose answer was lost.
  await expect(api.register({ ...form, pin: '2846' }, newId())).rejects.toMatchObject({
    code: 'phone_already_registered',
  });
  // Narrows the type, so that the session can be read below.
  if (first.next !== 'open') throw new Error(first.next);
  // From here on, the device's clients act for the new owner.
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
  // The categories reach the device by the sync, so it has to finish first.
  expect(await device.load(deviceCategoriesProvider)).not.toEqual([]);
  await expect(api.requestCode(phone, 'signup')).rejects.toMatchObject({ code: 'phone_already_registered' });
});
