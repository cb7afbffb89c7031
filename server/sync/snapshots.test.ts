/*
 * Checks the first copy of a shop from both ends. One test syncs a whole device, wipes it and
 * syncs again, expecting the same data as before. The other works on the server's snapshots
 * directly, with a database that can be held back, to see what is answered while a copy is still
 * being made.
 */
import { expect, it } from 'vitest';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { integer } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { reservedReferences } from '#core/db/tables/reserved-references.ts';
import { users } from '#core/db/tables/users.ts';
import { localDataResetProvider } from '#core/sync/local-data-reset.ts';
import { snapshotProgressProvider } from '#core/sync/snapshot/snapshot-progress.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { readState } from '#core/sync/sync-state.ts';
import type { Member } from '../accounts/member.ts';
import { sampleShop } from '../sample/sample-shops.ts';
import { testShop } from '../testing/test-shop.ts';
import { Snapshots, snapshotInfo } from './snapshots.ts';

it('copies the shop to a new device, and anew when somebody asks for it', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'owner');
  const database = device.read(appDatabaseProvider);
  const engine = device.read(syncEngineProvider);
  await engine.requestSync();
  expect(device.read(snapshotProgressProvider)).toMatchObject({ phase: 'done', rowCounts: { users: 4 } });
  const copied = await database.all(sql`SELECT * FROM ${users}`, users);
  const ranges = () =>
    database.all(sql`SELECT next_value FROM ${reservedReferences}`, { nextValue: integer() });
  const numbers = await ranges();
  // Must not be empty, or the comparison after the reset would prove nothing.
  expect(numbers).not.toEqual([]);

  const { prepare, reset } = device.read(localDataResetProvider);
  // Created just before the reset and not synced by the test itself. It can come back afterwards
  // only if preparing has sent it to the server.
  const id = await device.read(syncWriterProvider).create(customers, { name: 'Yasmine' });
  await prepare();
  await reset();
  await engine.sync();
  expect(engine.status.phase).toBe('idle');
  expect(await database.all(sql`SELECT * FROM ${users}`, users)).toEqual(copied);
  expect(await database.all(sql`SELECT * FROM ${customers}`, customers)).toMatchObject([{ id }]);
  // The device gets the same reserved numbers again, so a reset uses none of them up.
  expect(await ranges()).toEqual(numbers);
  expect(await readState(database, 'snapshot_status')).toBe('complete');

  // Without the server, waiting changes cannot be sent, nor the shop copied again.
  shop.shutDown();
  await expect(prepare()).rejects.toMatchObject({ name: 'ServerNeeded' });
  await device.dispose();
});

it('has a device ask again for the copy of a shop that takes long', async () => {
  const { database } = (await testShop()).context;
  // A placeholder until the promise below is made. Its callback runs at once, so this is the real
  // release before anything calls it.
  let goOn = () => {};
  const slow = new Promise<void>((resolve) => {
    goOn = resolve;
  });
  const snapshots = new Snapshots({
    ...database,
    // Holds each such query until the release, which keeps the copy unfinished for as long as the
    // test wants.
    all: async (query, shape) => {
      await slow;
      return database.all(query, shape);
    },
  });
  const member: Member = {
    tenantId: sampleShop.id,
    userId: 'amel',
    deviceId: 'counter',
    isOwner: true,
    permissions: new Set(),
    permissionsVersion: 1,
    branchIds: [],
  };
  const { id } = snapshots.make(member);
  // With 0 the answer comes at once and says that the copy is still being prepared. The call
  // further down leaves the argument out and gets the finished copy.
  expect(await snapshotInfo(snapshots.find(member, id), 0)).toEqual({ snapshot_id: id, status: 'preparing' });
  goOn();
  const info = await snapshotInfo(snapshots.find(member, id));
  expect(info).toMatchObject({ status: 'ready', row_counts: { users: 4 } });
  // Whoever may see less by now gets another copy.
  expect(() => snapshots.find({ ...member, isOwner: false }, id)).toThrow('not_found');
});
