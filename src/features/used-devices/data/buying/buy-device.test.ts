/*
 * Checks that buying a device is all or nothing, even if the app ends partway. The same purchase
 * is tried repeatedly, and after each try the rows on the device are counted through a newly
 * started app.
 */
import { expect, it } from 'vitest';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { deviceToLose } from '#core/files/device-to-lose.ts';
import { sellerDocumentStoreProvider } from '#core/files/records/seller-documents.ts';
import type { Container } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { somePurchase } from '../../testing/some-purchase.ts';
import { buyDevice } from './buy-device.ts';

it('buys a device once with its payout and both papers, or not at all, whenever the app ends', async () => {
  const start = deviceToLose();
  const outcomes = [];
  // The number given to `start` grows by one each round, until a purchase is both stored and
  // reported as done.
  for (let calls = 1; outcomes.at(-1) !== 'bought and known'; calls++) {
    const isKnown = await buy(start(calls)).then(
      () => true,
      () => false,
    );
    const [devices, ...rest] = await written(start());
    // One device, one expense, one outbox operation and two attachments, in the order of the
    // tables in `written`. A mix such as one device without its expense fails here.
    expect([devices, ...rest]).toEqual(devices ? [1, 1, 1, 2] : [0, 0, 0, 0]);
    outcomes.push(`${devices ? 'bought' : 'nothing'} and ${isKnown ? 'known' : 'lost'}`);
  }
  // “Bought and lost” is allowed: the rows were stored, but the caller never heard of it. “Nothing
  // and known” would be a false success.
  expect(new Set(outcomes)).toEqual(new Set(['nothing and lost', 'bought and lost', 'bought and known']));
});

async function buy(app: Container): Promise<void> {
  const store = app.read(sellerDocumentStoreProvider);
  const file = { bytes: new Uint8Array([1]), mime: 'image/png' };
  const papers = [
    await store.seal('signature', 'signature_intake', file),
    await store.seal('photo', 'id_document', file),
  ];
  // Both papers are sealed beforehand, and the transaction only receives the results.
  await app.read(syncWriterProvider).transaction(buyDevice, somePurchase({ id: 'phone', papers }));
}

function written(app: Container): Promise<number[]> {
  const database = app.read(appDatabaseProvider);
  const tables = [usedDevices, expenses, outboxOps, attachments];
  return Promise.all(tables.map((table) => countRows(database, sql`${table}`)));
}
