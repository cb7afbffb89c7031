/*
 * Tries team management end to end: `testShop` gives each test a shop of its own, its devices sign
 * in as sample staff, and the changes go through the app's own API providers, so that client,
 * server and sync are checked together. Usually `office`, the owner's device, changes a member,
 * and a second device shows what that member may still see or do. Where a change has to arrive on
 * that device, the test asks it to sync and then polls its session, which may follow a little
 * later.
 */
import { expect, it } from 'vitest';
import { authApiProvider } from '#core/auth/auth-api.ts';
import { credentialsWatchProvider } from '#core/auth/credentials-watch.ts';
import { deviceUsersProvider } from '#core/auth/device-users.ts';
import { currentSessionProvider, syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { branches } from '#core/db/tables/branches.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import type { Container } from '#core/providers/index.ts';
import { workableBranchesProvider } from '#core/shop/workable-branches.ts';
import { rightsWatchProvider } from '#core/sync/rights-watch.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { rolesApiProvider } from '#features/team/data/roles/roles-api.ts';
import { type MemberValues, teamApiProvider } from '#features/team/data/team-api.ts';
import { inShop } from '../../in-shop.ts';
import { sampleShop, sampleStaff } from '../../sample/sample-shops.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { testShop } from '../../testing/test-shop.ts';

const { owner, technician, cashier, manager } = sampleStaff;
const [{ id: centre }, { id: east }] = sampleShop.branches;

/**
 * Each device has its own API, so the device that is passed decides with whose rights a request is
 * made.
 */
const teamOn = (device: Container) => device.read(teamApiProvider);

/**
 * Asks the server for the team, so the device must belong to somebody who may see it. A name that
 * no role has ends in a TypeError here.
 */
async function roleId(device: Container, wanted: string): Promise<number> {
  const { roles } = await teamOn(device).team();
  return roles.find(({ name }) => name === wanted)!.id;
}

// Takes one invitation through its life: made once for a key, accepted with a good password, then
// closed to other passwords. A second one is called off before anybody uses it.
it('lets somebody in through the link that they were sent, until it is called off', async () => {
  const shop = await testShop();
  const office = shop.newDevice();
  await shop.signIn(office, 'owner');
  const api = teamOn(office);
  const yacine = {
    name: 'Yacine Brahimi',
    phone: '0661 22 33 44',
    roleId: await roleId(office, 'technician'),
    branchIds: [centre],
    locale: 'ar',
    channel: 'sms',
  } as const;
  // The first argument is the key of the request. Repeating it gives the first answer again, while
  // a new key counts as a new invitation.
  const { member, link } = await api.invite('first', yacine);
  expect(member).toMatchObject({
    status: 'invited',
    branches: [{ id: centre }],
    role: { name: 'technician' },
  });
  expect(link).toBe(shop.sent());
  // The answer got lost. Trying again must not invite the person twice.
  expect((await api.invite('first', yacine)).link).toBe(link);
  // The number already belongs to the person invited above, so the error comes under `phone`.
  // `[{}]` asks for exactly one entry, whatever it says.
  await expect(api.invite('second', yacine)).rejects.toMatchObject({ body: { errors: { phone: [{}] } } });

  // Posts the password as a form field, in the way that the form on the invitation's page would.
  const accept = (at: string, password: string) =>
    fetch(at, { method: 'POST', body: new URLSearchParams({ password }) });
  // Four characters are fewer than the required 8, so the form comes back. The link must survive
  // this, as the next step uses it.
  expect(await (await accept(link, '1234')).text()).toContain('<form');
  // A double tap sends the form twice. Both answers must be 200: whichever comes second brings the
  // password that was just set and counts as the same acceptance. Another password gets 410.
  const twice = await Promise.all([accept(link, 'atelier-yacine'), accept(link, 'atelier-yacine')]);
  expect(twice.map(({ status }) => status)).toEqual([200, 200]);
  expect((await accept(link, 'somebody else')).status).toBe(410);
  const signedIn = await shop
    .newDevice()
    .read(authApiProvider)
    .loginWithPassword(yacine.phone, 'atelier-yacine');
  expect(signedIn).toMatchObject({
    session: { user: { name: yacine.name, roles: ['technician'], branchScope: [centre] } },
  });
  // Others who have the link cannot guess the password with it.
  const guesses = await Promise.all(Array.from({ length: 12 }, () => accept(link, 'somebody else')));
  // A used link answers the right password differently from a wrong one, so tries have to be
  // limited. One 429 among the twelve is enough, at whichever try the limit sets in.
  expect(guesses.map(({ status }) => status)).toContain(429);

  // Another key and another number make an independent invitation. Its link must refuse even a
  // good password once it is called off.
  const other = await api.invite('third', { ...yacine, phone: '0661223345', channel: 'whatsapp' });
  await api.cancelInvitation(other.member.id);
  expect((await accept(other.link, 'atelier-yacine')).status).toBe(410);
  await office.dispose();
});

it('gives nobody rights that whoever gives them has not, and always leaves somebody in charge', async () => {
  const shop = await testShop();
  const office = shop.newDevice();
  await shop.signIn(office, 'owner');
  // The role's id is looked up on `office` whoever `by` is, so that only the change itself depends
  // on the rights of `by`.
  const giveRole = async (by: Container, userId: string, role: string) =>
    teamOn(by).change(userId, { roleId: await roleId(office, role) });

  await giveRole(office, cashier.id, 'admin');
  const counter = shop.newDevice();
  await shop.signIn(counter, 'cashier');
  const atRole = { body: { errors: { role_id: [{}] } } };
  // One rule a row: an administrator cannot make an owner, cannot change the owner, and cannot
  // give up their own access to the team; the only owner cannot step down. The last two are errors
  // of the role field, the others have a code of their own.
  const refused: [refusal: object, by: Container, userId: string, role: string][] = [
    [{ code: 'cannot_grant_unheld_permission' }, counter, technician.id, 'owner'],
    [{ code: 'owner_protected' }, counter, owner.id, 'technician'],
    [atRole, counter, cashier.id, 'technician'],
    [atRole, office, owner.id, 'admin'],
  ];
  for (const [refusal, by, userId, role] of refused) {
    await expect(giveRole(by, userId, role)).rejects.toMatchObject(refusal);
  }
  const { members } = await teamOn(office).team();
  // None of the four refusals left a trace: the cashier's promotion is the only change. The order
  // is that of the names, as the server sorts them.
  expect(members.map(({ name, role }) => [name, role?.name])).toEqual([
    [owner.name, 'owner'],
    [technician.name, 'technician'],
    [cashier.name, 'admin'],
    [manager.name, 'admin'],
  ]);

  // The counter stays signed in, yet its next request is refused: what counts are the rights that
  // the member has now, not those at sign-in.
  await giveRole(office, cashier.id, 'technician');
  await expect(teamOn(counter).team()).rejects.toMatchObject({ kind: 'forbidden' });
  for (const device of [office, counter]) await device.dispose();
});

it('limits no administrator to some branches, and lets nobody who is limited give a role without limits', async () => {
  const shop = await testShop();
  const [office, counter] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(office, 'owner');
  const admin = await roleId(office, 'admin');
  // Both get the same limit. For the manager, an administrator, it is accepted without effect and
  // the list stays empty, which stands for all branches. For the cashier, it holds.
  await teamOn(office).change(manager.id, { branchIds: [centre] });
  await teamOn(office).change(cashier.id, { branchIds: [centre] });
  const { members } = await teamOn(office).team();
  const placesOf = (id: string) => members.find((one) => one.id === id)?.branches.map((branch) => branch.id);
  expect([manager.id, cashier.id].map(placesOf)).toEqual([[], [centre]]);

  // This deputy may do all that an administrator may, in one branch.
  const roles = office.read(rolesApiProvider);
  // The administrator's role is passed as the model, so the new role has the same permissions.
  // What still sets the cashier apart is the limit to one branch.
  const deputy = await roles.create(
    'first',
    'Adjoint',
    (await roles.catalogue()).roles.find(({ id }) => id === admin),
  );
  await teamOn(office).change(cashier.id, { roleId: deputy.id });
  await shop.signIn(counter, 'cashier');
  // `canAssign` decides what the app offers. The server has to refuse the same by itself, which
  // the requests below check.
  const offered = (await teamOn(counter).team()).roles.filter(({ canAssign }) => canAssign);
  expect(offered.map(({ id }) => id)).not.toContain(admin);
  // Neither themselves nor a colleague: the administrator's role would lift a limit that the
  // deputy is under.
  for (const { id } of [cashier, technician]) {
    const raised = teamOn(counter).change(id, { roleId: admin });
    await expect(raised).rejects.toMatchObject({ code: 'branch_not_allowed' });
  }
  // The second argument is the role that the members of the deleted one get, so this would make
  // the cashier an administrator by a detour.
  await expect(counter.read(rolesApiProvider).delete(deputy.id, admin)).rejects.toMatchObject({
    code: 'branch_not_allowed',
  });
  // A change that leaves the role alone still goes through, so the refusals above were about the
  // role and not about managing the team.
  await teamOn(counter).change(technician.id, { name: 'Karim H.' });
  for (const device of [office, counter]) await device.dispose();
});

it('leaves somebody who becomes an administrator in the branch where they work', async () => {
  const shop = await testShop();
  const [office, counter] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(office, 'owner');
  // The branch has to be set before the promotion, because an administrator cannot be limited to
  // one afterwards.
  await teamOn(office).change(cashier.id, { branchIds: [east] });
  await teamOn(office).change(cashier.id, { roleId: await roleId(office, 'admin') });
  await shop.signIn(counter, 'cashier');
  const user = counter.read(currentSessionProvider)?.user;
  // An empty scope means no limit. `branchIds` then names both branches, with the one where the
  // cashier already worked in front.
  expect(user).toMatchObject({ branchScope: [], branchIds: [east, centre] });
  for (const device of [office, counter]) await device.dispose();
});

it('gives the link of somebody who may do more to nobody who could join in their place', async () => {
  const shop = await testShop();
  const [office, counter] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(office, 'owner');
  const roles = office.read(rolesApiProvider);
  const deputy = await roles.create('first', 'Adjoint');
  // One permission is enough to manage the team, but it is less than what either of the roles
  // invited below holds.
  await roles.save(deputy, { ...deputy.rights, permissions: new Set(['users.manage']) });
  await teamOn(office).change(cashier.id, { roleId: deputy.id });
  await shop.signIn(counter, 'cashier');

  const refusals = { owner: 'owner_protected', admin: 'cannot_grant_unheld_permission' };
  // The index makes the phone numbers differ in their last digit, 0 for the owner and 1 for the
  // administrator; the same number twice would be refused.
  for (const [index, [role, code]] of Object.entries(refusals).entries()) {
    const person = { name: 'Amine', phone: `066122334${index}`, branchIds: [], locale: 'fr' } as const;
    const invited = { ...person, roleId: await roleId(office, role), channel: 'sms' } as const;
    const { member } = await teamOn(office).invite(role, invited);
    // Whoever opens the link chooses the password, so getting it is as good as getting the role.
    // The codes are therefore those for giving the role or changing the owner.
    await expect(teamOn(counter).resendInvitation(member.id)).rejects.toMatchObject({ code });
  }
  for (const device of [office, counter]) await device.dispose();
});

it('sends the devices of a member who works elsewhere from now on what is there, and takes the rest away', async () => {
  const shop = await testShop();
  const [office, bench] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(office, 'owner');
  await shop.signIn(bench, 'technician');
  // The value goes unused: reading the provider starts the watch, which has to run before the
  // rights change.
  bench.read(rightsWatchProvider);
  const customerId = await office.read(syncWriterProvider).create(customers, { name: 'Amel' });
  const times = { receivedAt: 1, statusChangedAt: 1, currency: 'DZD' };
  // One repair in each branch, so that the branches of the rows on a device tell what it was
  // given.
  for (const branchId of [centre, east]) {
    const names = { reference: `MNT-${branchId}`, trackingToken: branchId, customerId, branchId };
    await office.read(syncWriterProvider).create(cases, { ...times, ...names });
  }
  // Until the office has synced, the server has no repairs that it could send to the bench.
  await office.read(syncEngineProvider).requestSync();
  // Syncs first and then reads the bench's own database, so it tells what the device really holds,
  // including rows that should have been taken away.
  const heldBranches = async () => {
    await bench.read(syncEngineProvider).requestSync();
    const rows = await bench.read(appDatabaseProvider).all(sql`SELECT * FROM ${cases}`, cases);
    return rows.map(({ branchId }) => branchId);
  };
  // `seen` holds the values that the change was based on. Left empty, nothing is compared.
  const change = (changes: Partial<MemberValues>, seen = {}) =>
    teamOn(office).change(technician.id, changes, seen);

  await change({ name: 'Karim H.' });
  expect(await heldBranches()).toEqual([centre]);
  // One sync has to do both: bring the repair of the new branch and remove that of the old one.
  await change({ branchIds: [east] });
  expect(await heldBranches()).toEqual([east]);
  // Based on the centre, although the member has been in the other branch since the last change,
  // so it is refused instead of overwriting that.
  const outdated = change({ branchIds: [] }, { branchIds: [centre] });
  await expect(outdated).rejects.toMatchObject({ code: 'version_conflict' });
  await expect.poll(() => bench.read(syncSessionProvider)?.branchId).toBe(east);
  // An empty list opens all branches. The one where the member works stays in front, so the bench
  // does not jump to another.
  await change({ branchIds: [] });
  expect(await heldBranches()).toHaveLength(2);
  await expect.poll(() => bench.read(currentSessionProvider)?.user.branchIds).toEqual([east, centre]);
  for (const device of [office, bench]) await device.dispose();
});

it.each([
  ['all branches', []],
  ['some, of which one was closed', [centre]],
])('lets who works in %s work in one that opens later', async (_, places) => {
  const shop = await testShop();
  const [office, counter] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(office, 'owner');
  await shop.signIn(counter, 'cashier');
  counter.read(rightsWatchProvider);
  // Writes on the server and not through a device, so the counter learns of it only by syncing.
  const inBranches = <T>(write: (writer: ShopWriter) => Promise<T>) =>
    inShop(shop.context, sampleShop.id, write);
  const blida = await inBranches((writer) => writer.create(branches, { name: 'Blida', code: '3' }));
  // No limit stays an empty list, which covers the new branch anyway. A limited member gets it
  // added: one branch becomes two.
  const branchIds = places.length > 0 ? [...places, blida] : [];
  await teamOn(office).change(cashier.id, { branchIds });
  // Closed before the counter hears of it. The scope must still name the closed branch, or opening
  // it again would not give it back to the member.
  await inBranches((writer) => writer.update(branches, blida, { isActive: false }));
  await counter.read(syncEngineProvider).requestSync();
  await expect.poll(() => counter.read(currentSessionProvider)?.user.branchScope).toEqual(branchIds);
  await inBranches((writer) => writer.update(branches, blida, { isActive: true }));
  await counter.read(syncEngineProvider).requestSync();
  const open = async () => (await counter.load(workableBranchesProvider)).map(({ name }) => name);
  await expect.poll(open).toContain('Blida');
  for (const device of [office, counter]) await device.dispose();
});

it('calls members by their corrected name on the devices where they are signed in', async () => {
  const shop = await testShop();
  const [office, bench] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(office, 'owner');
  await shop.signIn(bench, 'technician');
  // Started for its effect alone, before the name changes.
  bench.read(credentialsWatchProvider);
  await teamOn(office).change(technician.id, { name: 'Karim H.' });
  await bench.read(syncEngineProvider).requestSync();
  // The running session takes the new name over; nobody has to sign in again.
  await expect.poll(() => bench.read(currentSessionProvider)?.user.name).toBe('Karim H.');
  // The lock screen lists them, too.
  await expect
    .poll(() => bench.read(deviceUsersProvider)?.map(({ user }) => user.name))
    .toEqual(['Karim H.']);
  for (const device of [office, bench]) await device.dispose();
});
