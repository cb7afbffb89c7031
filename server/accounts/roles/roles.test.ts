/*
 * Plays out changes to roles between app containers and a test shop's server, through the same
 * APIs that the app uses. A test usually reads a role with `roleNamed`, derives the wanted rights
 * with `allowing` and saves them from one device, then checks what the server stores or what
 * another device offers. The first test follows a restriction to a device that is already running,
 * the second checks what a member with limited rights may give, and the third saves twice from one
 * outdated copy. Each test has its own shop, so nothing carries over between them, but the steps
 * within a test build on each other.
 */
import { expect, it } from 'vitest';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import type { Container } from '#core/providers/index.ts';
import { rightsWatchProvider } from '#core/sync/rights-watch.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { DAY } from '#core/time/durations.ts';
import { devicesApiProvider } from '#features/account/data/devices-api.ts';
import { caseMovesProvider } from '#features/cases/data/workflow/case-moves.ts';
import { moveCaseStatus } from '#features/cases/data/workflow/move-case-status.ts';
import type { Role, RoleRights } from '#features/team/data/roles/role.ts';
import { rolesApiProvider } from '#features/team/data/roles/roles-api.ts';
import { teamApiProvider } from '#features/team/data/team-api.ts';
import { inShop } from '../../in-shop.ts';
import { sampleShop, sampleStaff } from '../../sample/sample-shops.ts';
import { testShop } from '../../testing/test-shop.ts';

const rolesOn = (device: Container) => device.read(rolesApiProvider);

/**
 * Finds the role in the catalogue as this device gets it. The result is asserted to exist, so a
 * misspelt name comes back as undefined and only fails where the caller uses it.
 */
async function roleNamed(device: Container, wanted: string): Promise<Role> {
  const { roles } = await rolesOn(device).catalogue();
  return roles.find(({ name }) => name === wanted)!;
}

/**
 * Copies the rights with one permission taken out, one put in, or both. The limits stay as they
 * are, and the role passed in is not touched, so a test can derive several wishes from the same
 * role.
 */
function allowing({ rights }: Role, change: { more?: string; less?: string }): RoleRights {
  const kept = [...rights.permissions].filter((key) => key !== change.less);
  return { ...rights, permissions: new Set(change.more ? [...kept, change.more] : kept) };
}

it('has a running app offer what a role allows from now on, and takes what was done before it could know', async () => {
  const shop = await testShop();
  const [office, bench] = [shop.newDevice(), shop.changedDevice()];
  await shop.signIn(office, 'owner');
  await shop.signIn(bench, 'technician');
  bench.read(rightsWatchProvider);
  // The case is written straight into the server's shop. The bench has no copy of it until its
  // first sync.
  const caseId = await inShop(shop.context, sampleShop.id, async (writer) => {
    const customerId = await writer.create(customers, { name: 'Amel' });
    const names = { customerId, reference: 'MNT-1', trackingToken: 't', currency: 'DZD' };
    return writer.create(cases, { ...names, status: 'in_progress', receivedAt: 1, statusChangedAt: 1 });
  });
  const sync = () => bench.read(syncEngineProvider).requestSync();
  const move = (to: 'waiting_parts' | 'in_progress') =>
    bench.read(syncWriterProvider).transaction(moveCaseStatus, { caseId, to });
  // Reads the server's row, not the bench's own copy, so it shows which moves were accepted.
  const standing = () =>
    inShop(shop.context, sampleShop.id, async (writer) => (await writer.read(cases, caseId))?.status);
  // Brings the case and the present rights to the bench before the role changes. The next move is
  // then made by a device that does not know of the restriction yet.
  await sync();

  const role = await roleNamed(office, 'technician');
  // Neither status that the bench moves to below is in this set, so both moves go beyond the new
  // rights. What differs is whether the bench could know that when it made them.
  const statusTargets = new Set(['completed'] as const);
  await rolesOn(office).save(role, { ...allowing(role, { less: 'cases.view_secrets' }), statusTargets });
  await move('waiting_parts');
  await sync();
  expect(await standing()).toBe('waiting_parts');
  await expect.poll(() => bench.read(currentPermissionsProvider).has('cases.view_secrets')).toBe(false);
  const moves = bench.read(caseMovesProvider);
  // With "completed" as the only status left, the bench still offers a way on from "in_progress"
  // but none from "waiting_parts".
  expect([moves.leadFrom('waiting_parts'), moves.leadFrom('in_progress')]).toEqual([false, true]);

  // Two days and another sync lie between the restriction and this move, so it no longer counts as
  // made in ignorance. The bench can still write it locally, but the server keeps the old status
  // and the change stays pending.
  shop.pass(2 * DAY);
  await sync();
  await move('in_progress');
  await sync();
  expect(await standing()).toBe('waiting_parts');
  // The list of devices warns that this one has changes to settle.
  const devices = await office.read(devicesApiProvider).devicesOf(sampleStaff.technician.id);
  expect(devices).toMatchObject([{ pendingChanges: 1 }]);
  for (const device of [office, bench]) await device.dispose();
});

it('lets a deputy change roles, but give no more than they have, nor lock themselves out', async () => {
  const shop = await testShop();
  const [office, counter] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(office, 'owner');
  const made = await rolesOn(office).create('first', 'Adjoint', await roleNamed(office, 'cashier'));
  const permissions = new Set([...made.rights.permissions, 'roles.manage', 'cases.cancel']);
  // The right to cancel repairs does not count without the status "cancelled".
  await rolesOn(office).save(made, { permissions, maxDiscountPercent: 5, statusTargets: new Set() });
  // The member gets the new role before signing in on the counter, so that session starts with the
  // deputy's rights.
  await office.read(teamApiProvider).change(sampleStaff.cashier.id, { roleId: made.id });
  await shop.signIn(counter, 'cashier');
  const deputy = await roleNamed(counter, 'Adjoint');
  const technician = await roleNamed(counter, 'technician');
  // A new role has the limits of whoever makes it, so that each right counts as soon as it is ticked.
  const limits = { maxDiscountPercent: undefined, statusTargets: undefined };
  // Undefined stands for no limit here, as null does on the server. The owner has none, so the new
  // role has none either.
  expect((await rolesOn(office).create('second', 'Vendeur')).rights).toMatchObject(limits);
  const { maxDiscountPercent, statusTargets } = deputy.rights;
  // A role made without a template starts with no permissions, yet it takes over the deputy's 5
  // percent and empty set of statuses.
  const ofDeputy = { permissions: new Set(), maxDiscountPercent, statusTargets };
  expect((await rolesOn(counter).create('third', 'Stagiaire')).rights).toEqual(ofDeputy);

  // Each attempt breaks another rule. Without a status limit, `cases.cancel` would count again,
  // which the deputy's own empty set rules out. A discount of 50 is above the 5 that both the
  // deputy and the role have. Taking `roles.manage` out of one's own role gives nothing away, so
  // it fails as an error on the field instead.
  const attempts: [refusal: object, role: Role, rights: RoleRights][] = [
    [{ code: 'cannot_grant_unheld_permission' }, technician, allowing(technician, { more: 'data.export' })],
    [{ code: 'cannot_grant_unheld_permission' }, deputy, { ...deputy.rights, statusTargets: undefined }],
    [{ code: 'discount_limit_exceeded' }, deputy, { ...deputy.rights, maxDiscountPercent: 50 }],
    [{ body: { errors: { permissions: [{}] } } }, deputy, allowing(deputy, { less: 'roles.manage' })],
  ];
  for (const [refusal, role, wanted] of attempts) {
    await expect(rolesOn(counter).save(role, wanted)).rejects.toMatchObject(refusal);
  }
  // Rights that the role already had may stay, and the deputy may add those that they have.
  await rolesOn(counter).save(technician, allowing(technician, { more: 'payments.create' }));
  expect((await roleNamed(office, 'technician')).rights.permissions).toContain('payments.create');
  await rolesOn(counter).reset(technician.id);
  // Equal to the copy read before the deputy's change, so the reset has also taken
  // `payments.create` away again.
  expect(await roleNamed(office, 'technician')).toEqual(technician);

  // The cashier still has this role, so it cannot go without a successor. Naming the technician's
  // role moves them there, which makes two members with the one it already had.
  await expect(rolesOn(office).delete(made.id, undefined)).rejects.toMatchObject({ code: 'role_in_use' });
  await rolesOn(office).delete(made.id, technician.id);
  expect(await roleNamed(office, 'technician')).toMatchObject({ usersCount: 2 });
  for (const device of [office, counter]) await device.dispose();
});

it('changes only what somebody has ticked of a role, whatever a colleague made of it meanwhile', async () => {
  const shop = await testShop();
  const office = shop.newDevice();
  await shop.signIn(office, 'owner');
  // Both saves below start from this copy, so the second one knows nothing of the first.
  const seen = await roleNamed(office, 'admin');
  const targets = (...without: CaseStatus[]) =>
    new Set(caseStatuses.all.filter((status) => !without.includes(status)));

  await rolesOn(office).save(seen, {
    ...allowing(seen, { less: 'payments.refund' }),
    maxDiscountPercent: 3,
    statusTargets: targets('cancelled'),
  });
  // Compared with `seen`, only `cash.manage` and "delivered" differ here. `payments.refund` is
  // still ticked and the old discount limit is sent along, but neither counts as a change, so they
  // do not undo the first save.
  await rolesOn(office).save(seen, {
    ...allowing(seen, { less: 'cash.manage' }),
    statusTargets: targets('delivered'),
  });

  const { permissions, ...limits } = (await roleNamed(office, 'admin')).rights;
  expect([...permissions]).toEqual(
    [...seen.rights.permissions].filter((right) => !['payments.refund', 'cash.manage'].includes(right)),
  );
  // The 3 percent come from the first save, and the statuses lack what either save removed. That
  // works because the server spreads "any status" out into the full list before it merges.
  expect(limits).toEqual({ maxDiscountPercent: 3, statusTargets: targets('cancelled', 'delivered') });
  await office.dispose();
});
