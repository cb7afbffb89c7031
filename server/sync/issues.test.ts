/*
 * Follows changes that the server refused until a member settles them. The first test plays a
 * conflict through on two devices, from the outbox to the resolver and back. The second calls the
 * resolve route for an operation that had been accepted, and the third pushes as one member and
 * settles as another to check whose rights count.
 */
import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { url } from '#core/api/url.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { issueResolverProvider } from '#core/sync/issues/issue-resolver.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { type DefaultRoleName, defaultRoles } from '../accounts/new-shop/default-roles.ts';
import { operations } from '../store/server-tables.ts';
import { callServer } from '../testing/call-server.ts';
import { openCounter } from '../testing/open-counter.ts';
import { testShop } from '../testing/test-shop.ts';
import { pushOperations } from './push.ts';

it('lets a member settle what they changed after somebody else had deleted it', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  const bench = shop.newDevice();
  await shop.signIn(counter, 'owner');
  await shop.signIn(bench, 'owner');
  const sync = async () => {
    // The counter goes first, one after the other. In the second sync its deletion therefore
    // reaches the server before the bench's update, which makes the update the one in conflict.
    for (const device of [counter, bench]) await device.read(syncEngineProvider).requestSync();
  };
  const id = await counter.read(syncWriterProvider).create(customers, { name: 'Yasmine' });
  await sync();
  await counter.read(syncWriterProvider).delete(customers, id);
  await bench.read(syncWriterProvider).update(customers, id, { notes: 'called' });
  await sync();

  const database = bench.read(appDatabaseProvider);
  // The bench makes a single change in this test, so the first row of its outbox is the one meant.
  // It is read afresh on each call because its state changes.
  const operation = async () => (await database.first(sql`SELECT * FROM ${outboxOps}`, outboxOps))!;
  const issues = () => bench.read(apiClientProvider).call({ path: '/api/v1/sync/issues' });
  const { opId } = await operation();
  expect(await operation()).toMatchObject({ state: 'conflict', errorCode: 'entity_deleted' });
  // The list shows the row as the server has it, deleted and without the note, so the member can
  // compare it with their own change.
  expect(await issues()).toMatchObject({ data: [{ op_id: opId, server_row: { id, notes: null } }] });

  const settle = bench.read(issueResolverProvider);
  await settle(await operation(), 'retry');
  // Trying again cannot help while the customer stays deleted. The operation must end as a
  // conflict once more, so that it can still be settled the other way.
  expect((await operation()).state).toBe('conflict');
  await settle(await operation(), 'keepServer');
  expect((await operation()).state).toBe('resolved');
  expect(await issues()).toEqual({ data: [], next_cursor: null });
  const row = await database.first(sql`SELECT * FROM ${customers}`, customers);
  // Keeping the server's version takes the note back on the bench, clears the mark on the row and
  // leaves the customer deleted.
  expect(row).toMatchObject({ notes: null, localRejected: false });
  expect(row?.deletedAt).not.toBeNull();
  for (const device of [counter, bench]) await device.dispose();
});

it('leaves in the history of a shop what it took, whoever calls that settled', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  await counter.read(syncWriterProvider).create(customers, { name: 'Yasmine' });
  await counter.read(syncEngineProvider).requestSync();
  const taken = () => shop.context.database.first(sql`SELECT * FROM ${operations}`, operations);
  const path = url`/api/v1/sync/issues/${(await taken())!.opId}/resolve`;
  // The call itself succeeds, but the route updates only operations that are not applied, so the
  // history keeps its entry.
  await counter.read(apiClientProvider).call({ method: 'POST', path, body: { resolution: 'discard' } });
  expect(await taken()).toMatchObject({ status: 'applied' });
  await counter.dispose();
});

it('lets nobody settle what a colleague did and they could not do', async () => {
  const { server, stock } = await openCounter();
  const repairId = await stock(async (shop) => {
    const customerId = await shop.create(customers, { name: 'Amel' });
    const intake = { reference: 'MNT-1', trackingToken: 't', receivedAt: 1, statusChangedAt: 1 };
    const standing = { status: 'inspected', branchId: 'centre', currency: 'DZD' } as const;
    return shop.create(cases, { ...intake, ...standing, customerId });
  });
  // The user id doubles as the name of the role. Nobody is an owner here, since owners may settle
  // anything before rights are looked at.
  const memberAs = (userId: DefaultRoleName, ...branchIds: string[]) => ({
    tenantId: 'shop',
    userId,
    deviceId: 'counter',
    isOwner: false,
    branchIds,
    permissions: new Set(defaultRoles[userId].permissions),
    permissionsVersion: 1,
  });
  const settledBy = async (author: DefaultRoleName, settler: DefaultRoleName, ...branches: string[]) => {
    // Each call uses a new operation id, as the server would otherwise repeat its earlier answer.
    // The change claims to start from pending while the repair stands at inspected.
    const cancelled = {
      op_id: newId(),
      entity: cases.name,
      entity_id: repairId,
      op: 'transition',
      group_id: null,
      changes: { status: 'cancelled' },
      meta: { from: 'pending' },
      base_version: 1,
      client_ts: new Date(0).toISOString(),
      device_id: 'counter',
      user_id: author,
    };
    const [answer] = await pushOperations(server, memberAs(author), [cancelled]);
    // The rest needs a refused operation; either kind of refusal will do.
    expect(answer?.status).toMatch(/rejected|conflict/);
    const path = url`/api/v1/sync/issues/${cancelled.op_id}/resolve`;
    const call = callServer(server, () => memberAs(settler, ...branches));
    // A forbidden call throws, which is expected in some cases. The outcome is read from the
    // stored status instead.
    await call({ method: 'POST', path, body: { resolution: 'keep_server' } }).catch(() => {});
    const found = sql`SELECT * FROM ${operations} WHERE op_id = ${cancelled.op_id}`;
    return (await server.database.first(found, operations))?.status === 'resolved';
  };
  // The repair belongs to the branch centre, so a receptionist bound to east may not settle it.
  // With no branches listed, as further down, the same role may.
  expect(await settledBy('admin', 'receptionist', 'east')).toBe(false);
  expect(await settledBy('receptionist', 'technician')).toBe(false);
  expect(await settledBy('admin', 'receptionist')).toBe(true);
  expect(await settledBy('admin', 'receptionist', 'centre')).toBe(true);
  // Members may settle their own operations whatever their rights, although a technician was
  // turned away from the receptionist's above.
  expect(await settledBy('technician', 'technician')).toBe(true);
});
