/*
 * Plays out, with several devices in one test shop, how a change of role, branch or password
 * reaches a device that is shared or offline. The owner makes role changes on one device, another
 * syncs or changes hands, and the checks look at who is present there or at what the server has
 * stored. The shop also controls the connection and the clock, so lost lines and waits of days are
 * simulated. The steps of a test build on each other's state, so their order matters.
 */
import { expect, it, vi } from 'vitest';
import { changePassword } from '#core/auth/change-password.ts';
import { credentialsWatchProvider } from '#core/auth/credentials-watch.ts';
import { membersWith, signInOfflineByPassword } from '#core/auth/offline-sign-in.ts';
import { currentSessionProvider, sessionControllerProvider } from '#core/auth/session.ts';
import { sessionStoresProvider } from '#core/auth/session-stores.ts';
import { shutOutWatchProvider } from '#core/auth/shut-out-watch.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { users } from '#core/db/tables/users.ts';
import { update } from '#core/db/write.ts';
import type { Container } from '#core/providers/index.ts';
import { rightsWatchProvider } from '#core/sync/rights-watch.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { DAY } from '#core/time/durations.ts';
import { teamApiProvider } from '#features/team/data/team-api.ts';
import { sampleShop, sampleStaff } from '../../sample/sample-shops.ts';
import { type TestShop, testShop } from '../../testing/test-shop.ts';

// Somebody gets another role or branch while they, or the device that they share, are offline.

const { cashier, technician } = sampleStaff;
const [{ id: centre }, { id: east }] = sampleShop.branches;
const taxi = { category: 'transport', amount: 500, currency: 'DZD', method: 'cash', spentAt: 1 } as const;

const sync = (device: Container) => device.read(syncEngineProvider).requestSync();
const present = (device: Container) => device.read(currentSessionProvider)?.user;

/**
 * Acts through the team API of the given device, on which these tests have signed in the owner. An
 * empty list of branches stands for all of them. A role name that the shop does not have throws
 * here, before anything is changed.
 */
async function change(office: Container, role: string, branchIds: readonly string[]): Promise<void> {
  const team = office.read(teamApiProvider);
  const { roles } = await team.team();
  await team.change(cashier.id, { roleId: roles.find(({ name }) => name === role)!.id, branchIds });
}

/** Cuts the line while the cashier takes over. */
async function takeOverOffline(shop: TestShop, counter: Container): Promise<void> {
  shop.cutLine();
  // The line comes back even if the sign-in is refused, because the last test expects a refusal
  // and then goes on to sign somebody in online.
  await signInOfflineByPassword(counter, cashier.phone, cashier.password).finally(() => shop.cutLine(false));
}

it('lets a member take over offline with the role and branch that the device knows to be theirs now', async () => {
  const shop = await testShop();
  const [office, counter] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(office, 'owner');
  // This must precede the cashier's sign-in at the counter, so that the device first knows them as
  // an admin. Otherwise the check that `users.manage` is gone would prove nothing.
  await change(office, 'admin', []);
  await shop.signIn(counter, 'cashier');
  expect(present(counter)?.permissions).toContain('users.manage');
  // With the owner present, the next change concerns a member whom the device knows but who is not
  // signed in there.
  await shop.signIn(counter, 'owner');
  counter.read(rightsWatchProvider);

  await change(office, 'technician', [east]);
  await sync(counter);
  await takeOverOffline(shop, counter);
  const known = { roles: ['technician'], branchScope: [east], branchIds: [east] };
  await expect.poll(() => present(counter)).toMatchObject(known);
  expect(present(counter)?.permissions).not.toContain('users.manage');

  // This change the device hears of only by the refusal of a session that it does not have.
  await change(office, 'cashier', [centre]);
  counter.read(shutOutWatchProvider);
  await expect.poll(() => present(counter)).toMatchObject({ roles: ['cashier'], branchIds: [centre] });

  // A device that knows only that the role has changed asks the server who this is.
  await counter.read(appDatabaseProvider).run(update(users, { permissionsVersion: 99 }, sql`1`));
  // The password is still the right one, so the refusal comes from the version set above, which no
  // longer fits the rights stored on the device.
  await expect(takeOverOffline(shop, counter)).rejects.toThrow('switchNeedsServer');
  for (const device of [office, counter]) await device.dispose();
});

it('lets nobody keep former rights or an old password because the disk is full', async () => {
  const shop = await testShop();
  const [office, phone, counter] = [shop.newDevice(), shop.newDevice(), shop.newDevice()];
  await shop.signIn(office, 'owner');
  await shop.signIn(phone, 'technician');
  await shop.signIn(counter, 'technician');
  await shop.signIn(counter, 'cashier');
  for (const watch of [rightsWatchProvider, credentialsWatchProvider]) counter.read(watch);
  const stores = counter.read(sessionStoresProvider);
  // The writes start to fail only after all sign-ins are done, so the failure hits the attempts to
  // store the changes made below.
  for (const write of ['writeSession', 'writeDeviceUsers'] as const)
    vi.spyOn(stores, write).mockRejectedValue(new Error('the disk is full'));
  await changePassword(phone, 'quite another one', { current_password: technician.password });
  await change(office, 'technician', []);
  await sync(counter);
  await expect.poll(() => present(counter)?.roles).toEqual(['technician']);
  // The technician's old password must match nobody, although the counter could not write the
  // change to these stores.
  await expect.poll(() => membersWith(counter, technician.phone, technician.password)).toEqual([]);
  for (const device of [office, phone, counter]) await device.dispose();
});

it('takes what a member did with their former role, until their device has heard of the new one and had a day to send', async () => {
  const shop = await testShop();
  const [office, counter] = [shop.newDevice(), shop.changedDevice()];
  await shop.signIn(office, 'owner');
  await shop.signIn(counter, 'cashier');
  // The cashier takes over without the server, books an expense and makes way for the technician,
  // who signs in online. The syncs that the test requests afterwards therefore run while somebody
  // other than the author is signed in.
  const spend = async (amount: number) => {
    await takeOverOffline(shop, counter);
    await counter.read(syncWriterProvider).create(expenses, { ...taxi, amount });
    await shop.signIn(counter, 'technician');
  };
  await spend(1);
  await change(office, 'technician', []);
  shop.pass(20 * DAY);
  // A lost right starts to run out when the device contacts the server, not when the role changes.
  // If this is the first contact since then, on day 20, the former rights count until day 21. Two
  // more days lead to day 22, so the second expense comes too late.
  await sync(counter);
  shop.pass(2 * DAY);
  // Somebody has tampered with the app, so it also forgets what it has heard.
  await counter.read(appDatabaseProvider).run(update(users, { permissionsVersion: 0 }, sql`1`));
  await spend(2);
  await sync(counter);
  const spent = await shop.context.database.all(sql`SELECT * FROM ${expenses}`, expenses);
  expect(spent.map(({ amount }) => amount)).toEqual([1]);
  for (const device of [office, counter]) await device.dispose();
});

it('keeps what a member did offline whose password and role have both changed, and lets them in with the new ones only', async () => {
  const shop = await testShop();
  const [office, phone, counter] = [shop.newDevice(), shop.newDevice(), shop.newDevice()];
  await shop.signIn(office, 'owner');
  await shop.signIn(phone, 'cashier');
  await shop.signIn(counter, 'cashier');
  // The expense is booked without a connection, so it starts out unsent and the device has no
  // chance to hear of the changes that follow.
  shop.cutLine();
  await counter.read(syncWriterProvider).create(expenses, taxi);
  shop.cutLine(false);
  await changePassword(phone, 'quite another one', { current_password: cashier.password });
  await change(office, 'technician', []);

  await sync(counter);
  await expect.poll(() => counter.read(sessionControllerProvider).status).toBe('signedOut');
  await expect(takeOverOffline(shop, counter)).rejects.toThrow();
  // Twenty days are far longer than the one day for sending, so the expense is accepted below only
  // if that day has not begun while the device was shut out.
  shop.pass(20 * DAY);
  await shop.signIn(counter, 'technician');
  await sync(counter);
  // The technician's session delivers the expense, but the cashier must remain its author.
  expect(await shop.context.database.all(sql`SELECT * FROM ${expenses}`, expenses)).toMatchObject([
    { amount: taxi.amount, createdBy: cashier.id },
  ]);
  for (const device of [office, phone, counter]) await device.dispose();
});
