/*
 * Sends the data of a device that worked alone to the server and compares the customers and
 * repairs on both sides. The setup writes real work and one sample customer but requests no sync,
 * so the server starts out without them. One test repeats the upload and goes on with ordinary
 * syncing; another leaves an upload unfinished, sends rows that do not fit, and starts again. The
 * last pins the order of the tables.
 */
import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { someRow } from '#core/db/test-database.ts';
import { firstUploadProvider, startFirstUpload } from '#core/sync/first-upload/first-upload-controller.ts';
import { firstUploadTables } from '#core/sync/first-upload/first-upload-tables.ts';
import { countUnsyncedWork } from '#core/sync/local-shop-data.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { readState, writeState } from '#core/sync/sync-state.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { moveCaseStatus } from '#features/cases/data/workflow/move-case-status.ts';
import { sampleShop } from '../../sample/sample-shops.ts';
import { testShop } from '../../testing/test-shop.ts';

/**
 * Takes the server's database or the device's, so both can be compared. Customers are sorted
 * because the tests compare whole lists.
 */
const found = async (read: Reader) => ({
  customers: (await read.all(sql`SELECT * FROM ${customers} ORDER BY name`, pick(customers, 'name'))).map(
    ({ name }) => name,
  ),
  repairs: (await read.all(sql`SELECT * FROM ${cases}`, pick(cases, 'status'))).map(({ status }) => status),
});

/** A shop that has worked on one device, with a repair and sample data. */
async function loneShop() {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'owner');
  const writer = device.read(syncWriterProvider);
  const customer = { name: 'Amel', phone: '+213555000001' };
  const intake = { id: newId(), customer, devices: [{ problem: 'Écran' }], priority: 'normal' } as const;
  const { caseId } = await writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });
  shop.pass(60_000);
  await writer.transaction(moveCaseStatus, { caseId, to: 'inspected' });
  const database = device.read(appDatabaseProvider);
  // The sample row and the note of its id belong together: the uploads have to leave that customer
  // out, so it stays on the device and does not reach the server.
  await writeState(database, 'onboarding.sample_ids', '{"customers":["tried"]}');
  await database.run(someRow(customers, { id: 'tried', tenantId: sampleShop.id, name: 'Exemple' }));
  return { shop, device, database, writer, server: shop.context.database };
}

it('brings a shop to its account once, however often it is sent, and goes on from there', async () => {
  const { device, database, writer, server } = await loneShop();
  // A cursor from before the upload must not survive it. Without a cursor versionOf returns 0, so
  // pulling begins at the start.
  await writeState(database, 'pull_cursor', 'old');
  // The second round uploads the same rows again, which must add nothing.
  for (let time = 1; time <= 2; time++) {
    await startFirstUpload(device);
    expect(device.read(firstUploadProvider)).toEqual({ status: 'done', result: { refused: 0 } });
    expect(await found(server)).toEqual({ customers: ['Amel'], repairs: ['inspected'] });
  }
  expect(await readState(database, 'pull_cursor')).toBeUndefined();

  await writer.create(customers, { name: 'Yasmine' });
  await device.read(syncEngineProvider).requestSync();
  expect(await found(server)).toEqual({ customers: ['Amel', 'Yasmine'], repairs: ['inspected'] });
  expect((await found(database)).customers).toEqual(['Amel', 'Exemple', 'Yasmine']);
  expect(await countUnsyncedWork(database)).toMatchObject({ changes: 0 });
  await device.dispose();
});

it("leaves nothing of an upload that was broken off, and refuses rows that cannot be the shop's", async () => {
  const { device, database, server } = await loneShop();
  const api = device.read(apiClientProvider);
  const call = (path: string, body: object) =>
    api.call({ method: 'POST', path: `/api/v1/sync/upload/${path}`, body });
  const { upload_id: id } = (await call('start', { expected: {} })) as { upload_id: string };
  const row = { id: newId(), tenant_id: sampleShop.id, name: 'Karim', created_at: '2026-03-01T09:00:00Z' };
  const sent = { ...row, updated_at: row.created_at };
  // One row per verdict: a complete one, one of another shop, one whose id is not valid, and one
  // without updated_at. The outcomes come back in this order.
  const rows = [sent, { ...sent, tenant_id: 'other' }, { ...sent, id: '../x' }, row];
  const answer = await call(`${id}/rows`, { tables: { customers: rows, users: [sent] } });
  expect(answer).toMatchObject({
    results: {
      customers: ['accepted', 'rejected', 'rejected', 'rejected'].map((outcome) => ({ outcome })),
      users: [{ outcome: 'rejected' }],
    },
  });
  // The accepted row waits with the upload and is not in the shop's tables yet.
  expect(await found(server)).toEqual({ customers: [], repairs: [] });
  await startFirstUpload(device);
  expect((await found(server)).customers).toEqual(['Amel']);
  // Starting again removed the first upload along with its row, so its id is unknown now.
  await expect(call(`${id}/complete`, {})).rejects.toThrow('not_found');
  expect((await found(database)).customers).toEqual(['Amel', 'Exemple']);
  await device.dispose();
});

// takeOver stores the tables in this order, so a row's parent has to come earlier. A new table
// changes the length and may move the positions checked here.
it('sends what devices write, parents first', () => {
  const names = firstUploadTables.map(({ name }) => name);
  expect(names).toHaveLength(33);
  expect([names[0], names[17], names.at(-1)]).toEqual([
    'device_categories',
    'case_status_history',
    'quote_lines',
  ]);
});
