/*
 * Checks that actions which can be done only once still succeed when the client sends them again
 * because no answer came. A table pairs the name of an action with a function that prepares it on
 * a device and returns the call itself, so one shared test can run that call under
 * `withoutAnswers` and then once more. The tests below it cover what the table can't express: a
 * page that remembers no first try, a freshly proven number, a request that never arrived, and a
 * change of user whose answer was lost.
 */
import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { ServerNeeded } from '#core/api/server-needed.ts';
import { authApiProvider } from '#core/auth/auth-api.ts';
import { changePassword } from '#core/auth/change-password.ts';
import { currentSessionProvider } from '#core/auth/session.ts';
import { newId } from '#core/data/new-id.ts';
import type { Container } from '#core/providers/index.ts';
import { accountApiProvider } from '#features/account/data/account-api.ts';
import { rolesApiProvider } from '#features/team/data/roles/roles-api.ts';
import { teamApiProvider } from '#features/team/data/team-api.ts';
import { sampleStaff } from '../sample/sample-shops.ts';
import { hurry } from '../testing/hurry.ts';
import { minute, type TestShop, testShop } from '../testing/test-shop.ts';

const { owner, technician, manager } = sampleStaff;
const secret = { current_password: technician.password };

/** Actions that can only be done once. Each entry prepares its action, and returns the function that does it. */
const doors: [
  name: string,
  prepare: (device: Container, shop: TestShop) => Promise<() => Promise<unknown>>,
][] = [
  ['another password', async (device) => () => changePassword(device, 'quite another one', secret)],
  [
    'another phone number',
    async (device, shop) => {
      // The ticket is fetched during preparation, outside the returned function, so a repeat sends
      // the same ticket. Fetched inside, each try would be a new action and not a retry.
      const ticket = await provenPhone(device, shop, '+213661000000', 'phone_change');
      return () => device.read(accountApiProvider).changePhone(ticket, secret);
    },
  ],
  [
    'a code that was sent',
    async (device, shop) => {
      const api = device.read(authApiProvider);
      const challenge = await api.requestCode(technician.phone, 'login');
      const code = shop.sent();
      return () => api.verifyCode(challenge, code);
    },
  ],
  [
    'a sign-in with a code',
    async (device, shop) => {
      const ticket = await provenPhone(device, shop, technician.phone, 'login');
      return () => device.read(authApiProvider).loginWithCode(ticket);
    },
  ],
  [
    'a forgotten password',
    async (device, shop) => {
      const ticket = await provenPhone(device, shop, technician.phone, 'password_reset');
      return () => device.read(authApiProvider).resetPassword(ticket, 'quite another one');
    },
  ],
  [
    'a second factor',
    async (device, shop) => {
      const api = device.read(authApiProvider);
      const answer = await api.loginWithPassword(manager.phone, manager.password);
      // Narrows the type of the answer, and fails at once if the sample manager is no longer asked
      // for a second factor.
      if (answer.next !== 'secondFactor') throw new Error(answer.next);
      const code = shop.sent();
      return () => api.completeSecondFactor(answer.challengeToken, code);
    },
  ],
  [
    'back an invitation and a role',
    async (_, shop) => {
      // The shared test signs its own device in as the technician. This entry leaves that device
      // alone and works from a second one, signed in as the owner.
      const office = shop.newDevice();
      await shop.signIn(office, 'owner');
      const [team, roles] = [office.read(teamApiProvider), office.read(rolesApiProvider)];
      const newcomer = { name: 'Sara', phone: '0661000000', roleId: 2, branchIds: [], locale: 'fr' } as const;
      const { member } = await team.invite(newId(), { ...newcomer, channel: 'sms' });
      const { id } = await roles.create(newId(), 'Stagiaire');
      return () => Promise.all([team.cancelInvitation(member.id), roles.delete(id, undefined)]);
    },
  ],
];

it.each(doors)('takes %s once, however often it is sent until an answer comes', async (_, prepare) => {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'technician');
  const go = await prepare(device, shop);
  await shop.withoutAnswers(go);
  // There is no `expect` here: if the repeat is refused, this promise rejects and the test fails.
  await go();
});

it('lets in with a new password after a change whose answer was lost, and notices the next one elsewhere', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  const { user } = await shop.signIn(device, 'technician');
  const change = () => changePassword(device, 'quite another one', secret);
  await shop.withoutAnswers(change);
  await change();
  // Exactly one more than at sign-in. Had the repeat counted as a second change, the version would
  // be two higher.
  expect(device.read(currentSessionProvider)?.user.credentialsVersion).toBe(user.credentialsVersion! + 1);
});

it('takes a new password for done also from a page that knows nothing of the first try', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'technician');
  const body = { password: 'quite another one', ...secret };
  // Goes straight through the API client, so nothing that `changePassword` may remember can help
  // the second request.
  const change = () =>
    device.read(apiClientProvider).call({ method: 'PUT', path: '/api/v1/me/password', body });
  // The first call is awaited before the second starts. The second still names the old password,
  // which the first has already replaced, and must get an equal answer all the same.
  expect(await change()).toEqual(await change());
});

it('takes a new number for done also from a page that proves it anew', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'technician');
  const change = async () => {
    // Unlike in the table above, the ticket is fetched within the action, so the second run
    // arrives with a different ticket for a number that the member already has.
    const ticket = await provenPhone(device, shop, '+213661000000', 'phone_change');
    await device.read(accountApiProvider).changePhone(ticket, secret);
  };
  await change();
  shop.pass(minute);
  await change();
});

it('takes a role that never reached the server for no other one', async () => {
  const shop = await testShop();
  const office = shop.newDevice();
  await shop.signIn(office, 'owner');
  // Each call draws a new id, so the id can't tell the server that two calls mean the same role.
  const create = (name: string) => office.read(rolesApiProvider).create(newId(), name);
  hurry(10);
  shop.cutLine();
  await expect(create('Stagiaire')).rejects.toThrow(ServerNeeded);
  shop.cutLine(false);
  await create('Stagiaire');
  expect(await create('Livreur')).toMatchObject({ name: 'Livreur' });
});

it('leaves whoever is signed in where the answer to another member was lost', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  const call = () => counter.read(apiClientProvider).call({ path: '/api/v1/me' });
  await call();
  await shop.withoutAnswers(() => counter.read(authApiProvider).switchUser(technician.id, technician.pin));
  shop.pass(20 * minute);
  // The device never learnt of the switch, so it has to go on as the owner and not as the
  // technician.
  expect(await call()).toMatchObject({ user: { id: owner.id } });
});

async function provenPhone(
  device: Container,
  shop: TestShop,
  phone: string,
  purpose: 'login' | 'phone_change' | 'password_reset',
): Promise<string> {
  const api = device.read(authApiProvider);
  // Arguments are evaluated from left to right: the code is requested before `sent` reads it. The
  // other way round, `sent` would run before this code exists.
  return api.verifyCode(await api.requestCode(phone, purpose), shop.sent());
}
