import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { url } from '#core/api/url.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { issueResolverProvider } from '#core/sync/issues/issue-resolver.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { operations } from '../store/server-tables.ts';
import { testShop } from '../testing/test-shop.ts';

it('lets a member settle what they changed after somebody else had deleted it', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  const bench = shop.newDevice();
  await shop.signIn(counter, 'owner');
  await shop.signIn(bench, 'owner');
  const sync = async () => {
    for (const device of [counter, bench]) await device.read(syncEngineProvider).requestSync();
  };
  const id = await counter.read(syncWriterProvider).create(customers, { name: 'Yasmine' });
  await sync();
  await counter.read(syncWriterProvider).delete(customers, id);
  await bench.read(syncWriterProvider).update(customers, id, { notes: 'called' });
  await sync();

  const database = bench.read(appDatabaseProvider);
  const operation = async () => (await database.first(sql`SELECT * FROM ${outboxOps}`, outboxOps))!;
  const issues = () => bench.read(apiClientProvider).call({ path: '/api/v1/sync/issues' });
  const { opId } = await operation();
  expect(await operation()).toMatchObject({ state: 'conflict', errorCode: 'entity_deleted' });
  expect(await issues()).toMatchObject({ data: [{ op_id: opId, server_row: { id, notes: null } }] });

  const settle = bench.read(issueResolverProvider);
  await settle(await operation(), 'retry');
  expect((await operation()).state).toBe('conflict');
  await settle(await operation(), 'keepServer');
  expect((await operation()).state).toBe('resolved');
  expect(await issues()).toEqual({ data: [], next_cursor: null });
  const row = await database.first(sql`SELECT * FROM ${customers}`, customers);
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
  await counter.read(apiClientProvider).call({ method: 'POST', path, body: { resolution: 'discard' } });
  expect(await taken()).toMatchObject({ status: 'applied' });
  await counter.dispose();
});
