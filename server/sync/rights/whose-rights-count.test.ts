/*
 * Checks which member's rights decide about an operation when devices are shared, ids are
 * borrowed, branches are limited or roles change. Each test opens a sample shop with a server and
 * one or two devices that sign in as sample staff. Some tests work as the app does, through the
 * sync writer and engine. Others push handmade operations with the device's own session, to send
 * what the app would not record. Roles and branches are changed directly in the server's database,
 * and devices learn of new rights only when they sync.
 */
import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import type { Permission } from '#core/auth/permissions.ts';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { update } from '#core/db/write.ts';
import { secureStoreProvider } from '#core/device/capabilities.ts';
import { deviceIdProvider } from '#core/device/device-id.ts';
import type { Container } from '#core/providers/index.ts';
import { rightsWatchProvider } from '#core/sync/rights-watch.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { DAY } from '#core/time/durations.ts';
import { assignTechnician } from '#features/cases/data/edits/edit-case.ts';
import { sampleShop, sampleStaff } from '../../sample/sample-shops.ts';
import { credentials, roles } from '../../store/server-tables.ts';
import { testShop } from '../../testing/test-shop.ts';

const taxi = { category: 'transport', amount: 500, currency: 'DZD', method: 'cash', spentAt: 1 } as const;

it('takes from a device what its author may do, whoever sends it, and nothing else', async () => {
  const shop = await testShop();
  const counter = shop.changedDevice();
  await shop.signIn(counter, 'owner');
  const database = counter.read(appDatabaseProvider);
  const writer = counter.read(syncWriterProvider);
  const engine = counter.read(syncEngineProvider);
  const id = await writer.create(customers, { name: 'Yasmine' });
  await engine.requestSync();

  // The expense is not synced before the technician signs in, so both operations leave the device
  // in the technician's session. The expense must still be judged by the cashier's rights, and the
  // new name by the technician's.
  await shop.signIn(counter, 'cashier');
  await writer.create(expenses, taxi);
  await shop.signIn(counter, 'technician');
  await writer.update(customers, id, { name: 'Yasmina' });
  await engine.requestSync();

  const spent = await shop.context.database.all(sql`SELECT * FROM ${expenses}`, expenses);
  // Stored with the cashier as its creator, although the technician was signed in when it was
  // sent.
  expect(spent).toMatchObject([{ amount: 500, createdBy: sampleStaff.cashier.id }]);
  const refused = sql`SELECT * FROM ${outboxOps} WHERE state = 'rejected'`;
  expect(await database.all(refused, outboxOps)).toMatchObject([
    { entity: 'customers', op: 'update', errorCode: 'permission_denied' },
  ]);
  // The refused name is also undone on the device, which shows again what the server has.
  expect(await database.first(sql`SELECT * FROM ${customers}`, customers)).toMatchObject({ name: 'Yasmine' });

  await counter.dispose();
});

/** An operation of a device for a new expense. `author` recorded it, and `spender` spent the money. */
function spend(author: { id: string }, spender = author) {
  const taxi = { category: 'transport', amount: 500, currency: 'DZD', spent_at: new Date(0).toISOString() };
  return {
    op_id: newId(),
    entity: 'expenses',
    entity_id: newId(),
    op: 'create',
    changes: { ...taxi, user_id: spender.id },
    client_ts: new Date(0).toISOString(),
    user_id: author.id,
  };
}

/**
 * Goes past the writer and its outbox, so the operations arrive exactly as written, with any
 * author or device_id.
 */
const push = (device: Container, operations: readonly object[]) =>
  device.read(apiClientProvider).call({ method: 'POST', path: '/api/v1/sync/push', body: { operations } });

it('takes nothing in the name of a member who was never on that device', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'cashier');
  const { cashier, manager } = sampleStaff;
  // Only the cashier has signed in here. The manager may appear neither as the author of an
  // operation nor as the one who spent the money, so just the first of the three is taken.
  const sent = [spend(cashier), spend(manager, cashier), spend(cashier, manager)];
  const refused = { status: 'rejected', code: 'permission_denied' };
  expect(await push(counter, sent)).toMatchObject({ results: [{ status: 'applied' }, refused, refused] });
  await counter.dispose();
});

it('takes no device for another one, whatever it calls itself', async () => {
  const shop = await testShop();
  const [counter, till] = [shop.newDevice(), shop.newDevice()];
  const counterId = await counter.read(deviceIdProvider)();
  // Has to happen before the till signs in, so that it does so under the id of the counter.
  await till.read(secureStoreProvider).write('tvx.device.id', counterId);
  const { owner, cashier } = sampleStaff;
  await shop.signIn(counter, 'owner');
  const { device } = await shop.signIn(till, 'cashier');
  // The owner has signed in at the counter but not at the till, so their expense is refused here.
  // The cashier's is taken although it names the counter as its device.
  const sent = [spend(owner), { ...spend(cashier), device_id: counterId }];
  const refused = { status: 'rejected', code: 'permission_denied' };
  expect(await push(till, sent)).toMatchObject({ results: [refused, { status: 'applied' }] });
  const spent = await shop.context.database.all(sql`SELECT * FROM ${expenses}`, expenses);
  // The row carries the id that the till got when it signed in, not the one that the operation
  // claimed.
  expect(spent).toMatchObject([{ originDeviceId: device.id }]);
  expect(device.id).not.toBe(counterId);
  // The counter is still signed in, and keeps its id for the next member.
  expect(await push(counter, [spend(owner)])).toMatchObject({ results: [{ status: 'applied' }] });
  expect((await shop.signIn(counter, 'technician')).device.id).toBe(counterId);
  for (const one of [counter, till]) await one.dispose();
});

it('lets nobody book in a branch that they do not work in, but for its own repairs', async () => {
  const shop = await testShop();
  const bench = shop.newDevice();
  const { cashier } = sampleStaff;
  const [{ id: centre }, { id: east }] = sampleShop.branches;
  // Limits the cashier to the first branch before they sign in.
  await shop.context.database.run(
    update(credentials, { branchIds: JSON.stringify([centre]) }, sql`user_id = ${cashier.id}`),
  );
  await shop.signIn(bench, 'cashier');
  const spendIn = (branch_id: string) => {
    const spent = spend(cashier);
    return { ...spent, changes: { ...spent.changes, branch_id } };
  };
  const refused = { status: 'rejected', code: 'branch_not_allowed' };
  const [here, there] = [spendIn(centre), spendIn(east)];
  expect(await push(bench, [here, there])).toMatchObject({ results: [{ status: 'applied' }, refused] });

  const office = shop.newDevice();
  await shop.signIn(office, 'owner');
  const theirs = { ...spendIn(east), user_id: sampleStaff.owner.id };
  await push(office, [theirs]);
  // A deletion has empty changes and names no branch, so the branch has to come from the expense
  // that it would delete.
  const remove = { ...theirs, op_id: newId(), op: 'delete', changes: {}, user_id: cashier.id };
  expect(await push(bench, [remove])).toMatchObject({ results: [refused] });
  await office.dispose();
  await bench.dispose();
});

it('lets nobody work on a repair of another branch that was never theirs to do', async () => {
  const shop = await testShop();
  const [counter, bench] = [shop.newDevice(), shop.newDevice()];
  const { technician } = sampleStaff;
  const [{ id: centre }, { id: branchId }] = sampleShop.branches;
  await shop.context.database.run(
    update(credentials, { branchIds: JSON.stringify([centre]) }, sql`user_id = ${technician.id}`),
  );
  await shop.signIn(bench, 'technician');
  await shop.signIn(counter, 'owner');
  const writer = counter.read(syncWriterProvider);
  const intake = { reference: 'MNT-1', trackingToken: 't', receivedAt: 1, statusChangedAt: 1 };
  const customerId = await writer.create(customers, { name: 'Amel' });
  const repair = { ...intake, branchId, customerId, currency: 'DZD' };
  const caseId = await writer.create(cases, repair);
  // Syncs after each assignment, because the server has to know of it before the technician's
  // device pushes its work.
  const give = async (technicianId: string | null) => {
    await writer.transaction(assignTechnician, { caseId, technicianId });
    await counter.read(syncEngineProvider).requestSync();
  };
  // Begins with nobody assigned, and brings the repair itself to the server.
  await give(null);

  const made = { client_ts: new Date(0).toISOString(), user_id: technician.id };
  // Builds the operations anew for each push, so the second attempt has its own op_ids and is not
  // a repeat of the first. One changes the repair and the other adds a note to it, as both have to
  // follow the same rule.
  const work = () => [
    {
      ...made,
      op_id: newId(),
      entity: 'cases',
      entity_id: caseId,
      op: 'update',
      changes: { intake_notes: 'Rayé' },
    },
    {
      ...made,
      op_id: newId(),
      entity: 'case_notes',
      entity_id: newId(),
      op: 'create',
      changes: { case_id: caseId, body: 'Rayé' },
    },
  ];
  const refused = { status: 'rejected', code: 'branch_not_allowed' };
  expect(await push(bench, work())).toMatchObject({ results: [refused, refused] });
  await give(technician.id);
  // Taken away again before the push, so what counts is that the repair was once the technician's,
  // not that it still is.
  await give(null);
  const taken = { status: 'applied' };
  expect(await push(bench, work())).toMatchObject({ results: [taken, taken] });
  for (const device of [counter, bench]) await device.dispose();
});

it('tells a device with the next pull what its member may do from now on', async () => {
  const shop = await testShop();
  const bench = shop.newDevice();
  await shop.signIn(bench, 'technician');
  // Read for its effect alone, as the value is dropped: the watch has to be running before the
  // role changes.
  bench.read(rightsWatchProvider);
  await bench.read(syncEngineProvider).requestSync();
  expect(bench.read(currentPermissionsProvider).has('cases.edit')).toBe(true);
  await shop.context.database.run(
    update(roles, { permissions: '["cases.view_all"]' }, sql`name = 'technician'`),
  );
  await bench.read(syncEngineProvider).requestSync();
  // Polled, since the new rights may reach the provider a little after the sync has finished.
  await expect.poll(() => bench.read(currentPermissionsProvider)).toEqual(new Set(['cases.view_all']));
  await bench.dispose();
});

it('saves nothing that a member may not do any more, though they had it open', async () => {
  const shop = await testShop();
  const till = shop.newDevice();
  await shop.signIn(till, 'cashier');
  till.read(rightsWatchProvider);
  const pay = () => till.read(syncWriterProvider).create(expenses, taxi);
  await pay();
  const isCashier = sql`name = 'cashier'`;
  await shop.context.database.run(update(roles, { permissions: '["cash.manage"]' }, isCashier));
  await till.read(syncEngineProvider).requestSync();
  await expect.poll(() => till.read(currentPermissionsProvider).has('expenses.manage')).toBe(false);
  // The writer on the device refuses this itself, before anything is saved or sent. The count
  // below confirms that only the first expense is there.
  await expect(pay()).rejects.toMatchObject({ name: 'NoLongerAllowed' });
  const spent = await till.read(appDatabaseProvider).all(sql`SELECT * FROM ${expenses}`, expenses);
  expect(spent).toHaveLength(1);
  await till.dispose();
});

// The watch over rights is not started here, so the device saves both customers and the server has
// to decide. Before is recorded after the right was lost but ahead of the next sync, and is kept.
// Then two days pass and the device syncs again, so After comes too late and never reaches the
// server's table.
it('takes what was done before a device could hear that its member lost the right, and nothing later', async () => {
  const shop = await testShop();
  const bench = shop.changedDevice();
  await shop.signIn(bench, 'technician');
  const requestSync = () => bench.read(syncEngineProvider).requestSync();
  const allow = (...permissions: Permission[]) =>
    shop.context.database.run(
      update(roles, { permissions: JSON.stringify(permissions) }, sql`name = 'technician'`),
    );
  const add = (name: string) => bench.read(syncWriterProvider).create(customers, { name });

  await allow('customers.manage');
  // Lets the device hear that it has the right. The change on the next line stays unknown to it
  // until it syncs again.
  await requestSync();
  await allow('cases.view_all');
  await add('Before');
  await requestSync();
  shop.pass(2 * DAY);
  await requestSync();
  await add('After');
  await requestSync();
  const known = await shop.context.database.all(sql`SELECT * FROM ${customers}`, customers);
  expect(known.map(({ name }) => name)).toEqual(['Before']);
  await bench.dispose();
});
