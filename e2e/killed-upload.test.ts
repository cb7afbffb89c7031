/*
 * Kills the app while it sends photos, starts it again on the same folder and checks that each
 * photo reaches the server once. The case the photos belong to is synced first, and earlier
 * transfers are finished, so the photos are what is left to send. Progress is read from two sides:
 * the upload status in the app's database and the files in the server's folder.
 */
import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { deviceOverrides } from '#app/start/device-overrides.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { string } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { attachmentStoreProvider } from '#core/files/attachment-store.ts';
import { transfersProvider } from '#core/files/transfers.ts';
import { Container } from '#core/providers/index.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { openPage, testFolder } from '../host/test-host.ts';
import { sampleShop } from '../server/sample/sample-shops.ts';
import { startShopServer } from '../server/start-shop-server.ts';
import { signIn } from '../server/testing/sign-in.ts';
import { runApp, stop } from './run-app.ts';

const photoCount = 20;

it('loses no photo when it is killed while it sends them', async () => {
  const serverFolder = await testFolder();
  const server = await startShopServer({ folder: serverFolder, port: 0 });
  onTestFinished(() => server.close());
  const folder = await testFolder();
  const start = async () => {
    const running = await runApp(folder, server.address);
    const app = new Container(deviceOverrides(await openPage(running)));
    await signIn(app, 'owner');
    return { app, process: running.process };
  };

  const first = await start();
  const caseId = await takeIn(first.app);
  await first.app.read(syncEngineProvider).requestSync();
  await first.app.read(syncEngineProvider).stop();
  await first.app.read(transfersProvider)();
  const store = first.app.read(attachmentStoreProvider);
  const sent = () => readdir(join(serverFolder, 'shop-server.files', sampleShop.id));
  // Files that are there before the photos, so that the last check counts only what this test
  // adds.
  const others = (await sent()).length;
  const photo = { bytes: new Uint8Array(400_000), mime: 'image/jpeg' };
  const purpose = { attachableType: 'case', attachableId: caseId, kind: 'photo_intake', caseId } as const;
  // All 20 share the same bytes, yet each has to end as a file of its own.
  for (let count = 0; count < photoCount; count++) await store.saveImage(purpose, photo);
  const sending = first.app.read(transfersProvider)();
  // At least one photo sent and, right after, at least one still waiting: the kill then falls in
  // the middle of the batch.
  await expect.poll(() => statusesOf(first.app), { interval: 5 }).toContain('uploaded');
  expect(await statusesOf(first.app)).toContain('pending_upload');
  await stop(first.process, 'SIGKILL');
  // The transfers that lost their process have to resolve; a rejection here would fail the test.
  await sending;

  const { app } = await start();
  await app.read(transfersProvider)();
  // Exactly 20 rows, all uploaded: a lost row or one stuck in pending_upload would fail.
  expect(await statusesOf(app)).toEqual(Array(photoCount).fill('uploaded'));
  expect(await sent()).toHaveLength(others + photoCount);
});

function takeIn(app: Container): Promise<string> {
  return app.read(syncWriterProvider).transaction(async (tx) => {
    // The customer comes first because the case needs its id; both are written in one transaction,
    // whose result is the id of the case.
    const customerId = await tx.create(customers, { name: 'Yasmine' });
    const times = { receivedAt: 1, statusChangedAt: 1 };
    return tx.create(cases, {
      reference: 'MNT-000001',
      trackingToken: 'token',
      currency: 'DZD',
      customerId,
      ...times,
    });
  });
}

async function statusesOf(app: Container): Promise<string[]> {
  const rows = await app
    .read(appDatabaseProvider)
    .all(sql`SELECT upload_status AS status FROM ${attachments} WHERE kind = 'photo_intake'`, {
      status: string(),
    });
  return rows.map(({ status }) => status);
}
