/*
 * Plays devices and their members against a test server, to check who gets photos, seller's
 * papers, receipts and lock codes, and what stays behind on a device. A test makes its own shop,
 * signs devices in, queues work in their local databases and moves it with `sync`. Results are
 * read from the server's database, the device's database and files, and the list of requests that
 * the shop records. Rights change by writing to the server's roles, and time by `shop.pass`, so
 * the order of those steps and the syncs is part of each case.
 */
import { expect, it, onTestFinished } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { url } from '#core/api/url.ts';
import type { Permission } from '#core/auth/permissions.ts';
import { syncSessionProvider } from '#core/auth/session.ts';
import { LockSecretValue } from '#core/data/lock-secret-value.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { pendingItemSecrets } from '#core/db/tables/pending-item-secrets.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { insert, update } from '#core/db/write.ts';
import { fileStoreProvider } from '#core/device/capabilities.ts';
import { attachmentStoreProvider } from '#core/files/attachment-store.ts';
import type { PickedFile } from '#core/files/images/prepare-image.ts';
import { itemSecretApiProvider } from '#core/files/item-secrets/item-secret-api.ts';
import { retypeItemSecret } from '#core/files/item-secrets/pending-item-secrets.ts';
import { expenseReceiptStoreProvider } from '#core/files/records/expense-receipts.ts';
import {
  type SellerDocumentKind,
  sellerDocumentStoreProvider,
} from '#core/files/records/seller-documents.ts';
import { transfersProvider } from '#core/files/transfers.ts';
import type { Container } from '#core/providers/index.ts';
import { countUnsyncedWork } from '#core/sync/local-shop-data.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { DAY } from '#core/time/durations.ts';
import { cancelCase } from '#features/cases/data/workflow/cancel.ts';
import { teamApiProvider } from '#features/team/data/team-api.ts';
import { buyDevice } from '#features/used-devices/data/buying/buy-device.ts';
import { sellerPapersProvider } from '#features/used-devices/data/seller/seller-papers.ts';
import { somePurchase } from '#features/used-devices/testing/some-purchase.ts';
import { doHourlyWork } from '../hourly-work.ts';
import { sampleShop, sampleStaff } from '../sample/sample-shops.ts';
import { auditEvents, roles } from '../store/server-tables.ts';
import { ShopWriter } from '../store/shop-writer.ts';
import { testShop } from '../testing/test-shop.ts';

/**
 * Three bytes are enough, since the tests compare them whole; the `sizeBytes: 3` expected below
 * comes from here.
 */
const photo = { bytes: new Uint8Array([0xff, 0xd8, 0xff]), mime: 'image/jpeg' };

/**
 * One full pass of a device: first rows, then files. A file names the row that it belongs to, so
 * the rows get their chance to reach the server before the upload starts.
 */
async function sync(device: Container): Promise<void> {
  const engine = device.read(syncEngineProvider);
  // Registered before the sync starts, so the engine is also stopped when the sync fails.
  onTestFinished(() => engine.stop());
  await engine.requestSync();
  await device.read(transfersProvider)();
}

/** A repair with one device, whose ids are given. */
function takeIn(counter: Container) {
  // Parents come first, because each `create` returns the id that the next rows need. One
  // transaction keeps a half-made repair out of the database.
  return counter.read(syncWriterProvider).transaction(async (tx) => {
    const customerId = await tx.create(customers, { name: 'Yasmine' });
    const caseId = await tx.create(cases, {
      reference: 'MNT-000001',
      trackingToken: 'token',
      currency: 'DZD',
      customerId,
      receivedAt: 1,
      statusChangedAt: 1,
    });
    // Both items start from these fields. The second one overrides `itemIndex` and `labelCode`
    // after the spread, where the later value wins.
    const device = { itemIndex: 1, labelCode: 'MNT-000001-1', reportedProblem: 'Écran cassé' };
    const caseCycleId = await tx.create(caseCycles, { caseId, number: 1, openedAt: 1 });
    const itemId = await tx.create(caseItems, { ...device, caseId, caseCycleId });
    // A second device, because the last one of a repair cannot be removed.
    await tx.create(caseItems, { ...device, itemIndex: 2, labelCode: 'MNT-000001-2', caseId, caseCycleId });
    return { caseId, itemId };
  });
}

/**
 * Looks in the device's own database, not the server's; `undefined` means that this device has no
 * such row.
 */
const rowOf = (device: Container, id: string) =>
  device.read(appDatabaseProvider).first(sql`SELECT * FROM ${attachments} WHERE id = ${id}`, attachments);

it('brings a photo taken at the counter to the bench, and to nobody who is not of the shop', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  const bench = shop.newDevice();
  await shop.signIn(counter, 'owner');
  await shop.signIn(bench, 'technician');
  const { caseId, itemId } = await takeIn(counter);
  const purpose = {
    attachableType: 'case_item',
    attachableId: itemId,
    kind: 'photo_intake',
    caseId,
  } as const;
  // Saved before the first sync, so the server knows neither the repair nor the photo at this
  // point.
  const id = await counter.read(attachmentStoreProvider).saveImage(purpose, photo);
  await sync(counter);
  expect(await rowOf(counter, id)).toMatchObject({ uploadStatus: 'uploaded' });

  await sync(bench);
  // The thumbnail was already downloaded.
  shop.requests.length = 0;
  const store = bench.read(attachmentStoreProvider);
  // The request list was emptied just before, so the empty list expected next proves that the
  // thumbnail came from the bench's own storage.
  expect(await store.bytesFor(id, 'thumb')).toEqual(photo.bytes);
  expect(shop.requests).toEqual([]);
  expect(await store.bytesFor(id, 'full')).toEqual(photo.bytes);
  expect(await rowOf(bench, id)).toMatchObject({ caseId, kind: 'photo_intake', sizeBytes: 3 });

  const answer = await bench.read(apiClientProvider).call({ path: url`/api/v1/attachments/${id}` });
  const { url: address } = answer as { url: string };
  // A plain `fetch` sends no token, so the answer depends on the address alone.
  const open = async (link: string) => (await fetch(link)).status;
  // The second address keeps its id and its time but gets an extra letter in front of the proof,
  // which then no longer matches the one that the server computes.
  expect([await open(address), await open(address.replace('proof=', 'proof=x'))]).toEqual([200, 403]);
  // One millisecond more than the hour. After exactly 3,600,000 ms `until` would equal the current
  // time, and `until < now()` would still let the address through.
  shop.pass(3_600_001);
  expect(await open(address)).toBe(403);
});

it.each(['unsent', 'sent'])(
  'gives up the photo of an %s device that was taken out of its repair',
  async (what) => {
    const shop = await testShop();
    const counter = shop.newDevice();
    await shop.signIn(counter, 'owner');
    const { caseId, itemId: attachableId } = await takeIn(counter);
    // In the "sent" case the server already has the item when the photo is taken. In the other,
    // the item is created and deleted before the device's first sync.
    if (what === 'sent') await sync(counter);
    const purpose = { attachableType: 'case_item', attachableId, kind: 'photo_intake', caseId } as const;
    const id = await counter.read(attachmentStoreProvider).saveImage(purpose, photo);
    await counter.read(syncWriterProvider).delete(caseItems, attachableId);
    await sync(counter);
    // The photo must not stay behind as an upload that can never finish, since its item is gone.
    expect(await countUnsyncedWork(counter.read(appDatabaseProvider))).toMatchObject({ uploads: 0 });
    expect(await rowOf(counter, id)).toBeUndefined();
  },
);

it('gives photos of repairs to those who may see them, whose devices ask for no others', async () => {
  const shop = await testShop();
  const { database } = shop.context;
  // Replaces the role's whole list of permissions on the server, before the technician signs in.
  // What remains is the sight of assigned repairs, and this repair has no technician yet.
  await database.run(update(roles, { permissions: '["cases.view_assigned"]' }, sql`name = 'technician'`));
  const counter = shop.newDevice();
  const bench = shop.newDevice();
  await shop.signIn(counter, 'owner');
  await shop.signIn(bench, 'technician');
  const { caseId, itemId } = await takeIn(counter);
  const purpose = {
    attachableType: 'case_item',
    attachableId: itemId,
    kind: 'photo_intake',
    caseId,
  } as const;
  const id = await counter.read(attachmentStoreProvider).saveImage(purpose, photo);
  await sync(counter);
  // The shop records requests of all devices in one list. With the counter gone, what follows in
  // it comes from the bench.
  await counter.dispose();

  // `splice(0)` returns the recorded requests and empties the list, so each call covers only the
  // time since the previous one.
  const askedFor = () => shop.requests.splice(0).filter((request) => request.includes(id));
  const fetched = () => bench.read(attachmentStoreProvider).bytesFor(id, 'thumb');
  // Drops what the counter's upload left in the list, which would otherwise count against the
  // bench.
  askedFor();
  await sync(bench);
  // The row does reach the bench, but the device must not ask for the bytes, as the server would
  // refuse them.
  expect(await rowOf(bench, id)).toBeDefined();
  expect(askedFor()).toEqual([]);
  // Asked for directly, the photo answers 404, the same as a file that does not exist.
  await expect(fetched()).rejects.toMatchObject({ status: 404 });

  // The repair is assigned on the server itself, through `ShopWriter`, so the bench learns of it
  // only with its next sync.
  await database.transaction((tx) =>
    new ShopWriter(tx, sampleShop.id, shop.context.now()).update(cases, caseId, {
      technicianId: sampleStaff.technician.id,
    }),
  );
  await sync(bench);
  // Clears the requests of the sync. The thumbnail must then open without a new one, which shows
  // that the sync had already fetched it once the repair became visible.
  askedFor();
  expect(await fetched()).toEqual(photo.bytes);
  expect(askedFor()).toEqual([]);
});

/** Buys a used device with these documents of its seller. */
async function buy(
  device: Container,
  files: Partial<Record<SellerDocumentKind, PickedFile & { readonly id: string }>>,
): Promise<string> {
  const store = device.read(sellerDocumentStoreProvider);
  // The id is split from the file, because `seal` takes them separately.
  const papers = Object.entries(files).map(([kind, { id, ...file }]) =>
    store.seal(id, kind as SellerDocumentKind, file),
  );
  // `Promise.all` waits until each paper is sealed, so the transaction below starts with finished
  // papers and does no sealing inside. It returns the id of the new device.
  const purchase = somePurchase({ id: newId(), papers: await Promise.all(papers) });
  return device.read(syncWriterProvider).transaction(buyDevice, purchase);
}

it("keeps a seller's papers only until the server has them, and from those who may not see them", async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  const bench = shop.newDevice();
  await shop.signIn(counter, 'owner');
  await shop.signIn(bench, 'technician');
  const paper = newId();
  const deviceId = await buy(counter, { signature_intake: { id: paper, ...photo } });
  const files = () => counter.read(fileStoreProvider).list('attachments');
  // The sealed signature is the one file on the device until it has been uploaded.
  expect(await files()).toHaveLength(1);
  await sync(counter);
  // Unlike the photo of a repair, which a device can go on showing from its own storage, a
  // seller's paper leaves the device after the upload.
  expect(await files()).toEqual([]);
  const path = url`/api/v1/used-devices/${deviceId}`;
  // The purchase had no identity photo, hence null. The signature's address contains the id of the
  // paper, because `addressOf` puts it in the path.
  expect(await counter.read(apiClientProvider).call({ path })).toEqual({
    seller_id_photo: null,
    seller_signature: { url: expect.stringContaining(paper) },
  });
  // The device knows by itself that there was never a photo. The signature is with the server.
  const shown: unknown[] = [];
  counter.listen(sellerPapersProvider(deviceId), ({ data }) => data && shown.push(data));
  // The provider gives its value in two steps, so the test polls until both have been heard: first
  // the known lack of a photo, then also the signature.
  await expect
    .poll(() => shown)
    .toEqual([{ id_document: null }, { id_document: null, signature_intake: new Uint8Array(photo.bytes) }]);
  // Both routes reach `ownerOf`, which finds the used device and then asks for
  // `used_devices.manage`. The technician lacks it, so the answer is 403 and not 404.
  for (const refused of [path, url`/api/v1/attachments/${paper}`]) {
    await expect(bench.read(apiClientProvider).call({ path: refused })).rejects.toMatchObject({
      status: 403,
    });
  }
});

it("takes a seller's papers from whoever has the device next, who does not learn whose they are", async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  const paper = newId();
  await buy(counter, {
    id_document: { id: paper, ...photo },
    // The server refuses this type of file, so this device has the only copy.
    signature_intake: { id: newId(), ...photo, mime: 'text/plain' },
  });
  // The device changes hands before anything was sent, so the technician's session has to deliver
  // the owner's purchase.
  await shop.signIn(counter, 'technician');
  await sync(counter);
  // Works on the server's database and on a device's alike. There is only one used device, so the
  // query needs no condition.
  const stored = (database: Database) => database.first(sql`SELECT * FROM ${usedDevices}`, usedDevices);
  expect(await stored(shop.context.database)).toMatchObject({
    sellerName: 'Omar Belkacem',
    sellerIdAttachmentId: paper,
  });
  for (let pass = 0; pass < 2; pass++) await sync(counter);
  // The accepted photo has left the device. The refused text file stays, however often the sync
  // runs.
  expect(await counter.read(fileStoreProvider).list('attachments')).toHaveLength(1);
  // The technician may know the model but nothing about the seller, so these columns are null here
  // while the server keeps them.
  expect(await stored(counter.read(appDatabaseProvider))).toMatchObject({
    model: 'Galaxy A54',
    sellerName: null,
    sellerPhone: null,
    sellerIdNumber: null,
    sellerIdAttachmentId: null,
  });
});

it("takes a seller's papers and a device's code from whoever has got a smaller role since, and keeps what is refused", async () => {
  const shop = await testShop();
  const till = shop.newDevice();
  // Sets the complete list of the cashier's permissions; what a call leaves out is taken away.
  const allow = (...permissions: readonly Permission[]) =>
    shop.context.database.run(
      update(roles, { permissions: JSON.stringify(permissions) }, sql`name = 'cashier'`),
    );
  // Counts what is still waiting after two passes, so work that a single pass leaves open gets
  // another turn.
  const left = async () => {
    for (let pass = 0; pass < 2; pass++) await sync(till);
    return countUnsyncedWork(till.read(appDatabaseProvider));
  };
  await allow('used_devices.manage', 'cases.create', 'cases.view_all', 'customers.manage');
  await shop.signIn(till, 'cashier');
  const { caseId, itemId: caseItemId } = await takeIn(till);
  const { tenantId } = till.read(syncSessionProvider)!;
  const secretValue = new LockSecretValue('2580');
  const code = { tenantId, caseId, caseItemId, secretType: 'pin', secretValue, createdAt: 1 } as const;
  // Put straight into the queue, as if the code had been typed on this device and not sent yet.
  await till.read(appDatabaseProvider).run(insert(pendingItemSecrets, code));
  await buy(till, { id_document: { id: newId(), ...photo }, signature_intake: { id: newId(), ...photo } });
  // The role shrinks after the work was done but before it is sent. The server must still take all
  // of it, which the zeros below show.
  await allow('cases.view_all');
  expect(await left()).toEqual({ changes: 0, uploads: 0, codes: 0 });
  const [device] = await shop.context.database.all(sql`SELECT * FROM ${usedDevices}`, usedDevices);
  const papers = [device?.sellerIdAttachmentId, device?.sellerSignatureId];
  expect(papers).toEqual([expect.any(String), expect.any(String)]);
  expect(await shop.context.database.all(sql`SELECT * FROM ${itemSecrets}`, itemSecrets)).toHaveLength(1);

  // Refused to the cashier, whose device has long known the smaller role, the paper waits for somebody who may send it.
  shop.pass(2 * DAY);
  // This paper is sealed and attached apart from a purchase, two days after the role became
  // smaller.
  const late = await till.read(sellerDocumentStoreProvider).seal(newId(), 'id_document', photo);
  await till.read(appDatabaseProvider).transaction((tx) => late.attach(tx, device!.id));
  shop.requests.length = 0;
  expect(await left()).toMatchObject({ uploads: 1 });
  // Two passes have run, yet only one request went out: a refused paper is kept but not sent again
  // and again.
  expect(shop.requests.filter((request) => request.includes('seller-id-photo'))).toHaveLength(1);
  // A member with the right signs in on the same device, and the waiting paper goes out without
  // being picked again.
  await shop.signIn(till, 'owner');
  expect(await left()).toMatchObject({ uploads: 0 });
});

it('files a receipt under the id that its expense names, and shows the expense to whoever spends money or counts the drawer', async () => {
  const shop = await testShop();
  const [till, next] = [shop.newDevice(), shop.newDevice()];
  // Each role keeps exactly one right, so a role that sees the expense owes it to that right
  // alone.
  for (const [role, right] of [
    ['technician', 'expenses.manage'],
    ['cashier', 'cash.manage'],
  ] as const) {
    await shop.context.database.run(
      update(roles, { permissions: JSON.stringify([right]) }, sql`name = ${role}`),
    );
  }
  await shop.signIn(till, 'technician');
  await shop.signIn(next, 'cashier');
  // The receipt has its id before the expense exists, so the expense can name it from the start.
  const { id: receiptAttachmentId, ...receipt } = await till.read(expenseReceiptStoreProvider).seal(photo);
  await till.read(syncWriterProvider).transaction(async (tx) => {
    const expense = {
      category: 'transport',
      amount: 50_000,
      currency: 'DZD',
      method: 'cash',
      spentAt: 1,
    } as const;
    // The inner `create` runs first and returns the expense's id, to which the receipt is then
    // attached. Both happen in one transaction, so neither is stored without the other.
    await receipt.attach(tx, await tx.create(expenses, { ...expense, receiptAttachmentId }));
  });
  await sync(till);
  expect(await rowOf(till, receiptAttachmentId)).toMatchObject({ uploadStatus: 'uploaded' });
  const stored = await shop.context.database.all(
    sql`SELECT * FROM ${attachments} WHERE kind = 'expense_receipt'`,
    attachments,
  );
  // Exactly one receipt, under the id that the device chose. The server makes up an id only when
  // the expense names none.
  expect(stored.map(({ id }) => id)).toEqual([receiptAttachmentId]);
  await sync(next);
  // The first device recorded the expense itself; the second got it from the server.
  for (const device of [till, next]) {
    const seen = await device.read(appDatabaseProvider).all(sql`SELECT * FROM ${expenses}`, expenses);
    expect(seen).toMatchObject([{ amount: 50_000 }]);
  }
});

it('keeps the code of a device sealed, shows it to technicians, and loses none that it refuses', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  const bench = shop.newDevice();
  const till = shop.newDevice();
  await shop.signIn(counter, 'owner');
  await shop.signIn(bench, 'technician');
  await shop.signIn(till, 'cashier');
  const { caseId, itemId } = await takeIn(counter);
  const waiting = { caseId, caseItemId: itemId, secretType: 'pin', createdAt: 1 } as const;
  // The entry gets the tenant of whoever is signed in on that device. `lastError` lets a test
  // begin with a code that has already failed once.
  const queue = async (device: Container, lastError: string | null = null) => {
    const { tenantId } = device.read(syncSessionProvider)!;
    const secretValue = new LockSecretValue('2580');
    const entry = insert(pendingItemSecrets, { ...waiting, tenantId, secretValue, lastError });
    await device.read(appDatabaseProvider).run(entry);
  };
  const queued = (device: Container) =>
    device.read(appDatabaseProvider).all(sql`SELECT * FROM ${pendingItemSecrets}`, pendingItemSecrets);

  // Brings the repair to the server first, so the refusal that follows is about the cashier's
  // rights and not about an unknown item.
  await sync(counter);
  // The cashier typed the code offline, and has no right to store it.
  await queue(till, 'offline');
  await sync(till);
  await sync(till);
  // Two syncs but one attempt: `forbidden` has replaced `offline`, and the second pass did not try
  // again. The code itself is still in the queue.
  expect(await queued(till)).toMatchObject([{ lastError: 'forbidden', attempts: 1 }]);

  // The owner typed the code offline. It is sent while the cashier uses the device.
  await shop.signIn(counter, 'cashier');
  await queue(counter);
  await sync(counter);
  expect(await queued(counter)).toEqual([]);
  await shop.signIn(counter, 'owner');
  await sync(counter);
  // Takes either database, so the server's copy and the device's copy can be compared later.
  const known = (database: Database) => database.all(sql`SELECT * FROM ${itemSecrets}`, itemSecrets);
  const [sealed] = await known(shop.context.database);
  expect(sealed?.ciphertext).not.toContain('2580');
  // A code that was just typed must not be shown as lost.
  await expect.poll(() => known(counter.read(appDatabaseProvider))).toHaveLength(1);

  // The technician reads the code through the API, and gets back the text that was typed.
  const revealed = await bench.read(itemSecretApiProvider).reveal(caseId, itemId);
  expect([revealed.type, revealed.value.reveal()]).toEqual(['pin', '2580']);
  await expect(till.read(itemSecretApiProvider).reveal(caseId, itemId)).rejects.toMatchObject({
    kind: 'forbidden',
  });
  const looks = await shop.context.database.all(sql`SELECT * FROM ${auditEvents}`, auditEvents);
  // One event in all: the technician's look is recorded with the item, and the cashier's refused
  // attempt adds none.
  expect(looks).toMatchObject([{ userId: sampleStaff.technician.id, subjectId: itemId }]);

  // A month after the device has left, nobody can read its code any more.
  await counter.read(syncWriterProvider).transaction(cancelCase, { caseId, reason: 'duplicate' });
  await sync(counter);
  // Moves the clock, runs the server's hourly work, then syncs the counter, so its copy reflects
  // what that work changed. Returns the server's ciphertext first and the device's second.
  const later = async (days: number) => {
    shop.pass(days * DAY);
    await doHourlyWork(shop.context, shop.address);
    await sync(counter);
    const [stored, copied] = [shop.context.database, counter.read(appDatabaseProvider)].map(known);
    return [(await stored)![0]?.ciphertext, (await copied)![0]?.ciphertext];
  };
  // The days add up over the calls. After 29 both copies still hold the ciphertext; one more makes
  // 30, and both have lost it.
  expect(await later(29)).toEqual([sealed?.ciphertext, sealed?.ciphertext]);
  expect(await later(1)).toEqual(['', undefined]);
  await shop.signIn(till, 'cashier');
  await sync(till);
  // The code refused to the cashier long ago must not outlive the others in the till's queue.
  expect(await queued(till)).toEqual([]);
});

it('sends a refused code once somebody who may has typed it anew, and lets it hold nothing up until then', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'owner');
  const { caseId, itemId } = await takeIn(device);
  const database = device.read(appDatabaseProvider);
  const { tenantId } = device.read(syncSessionProvider)!;
  const code = { caseId, caseItemId: itemId, tenantId, secretType: 'pattern', createdAt: 1 } as const;
  const refused = { ...code, secretValue: new LockSecretValue('1-2') };
  // Differs from the first entry in naming an item that does not exist, and in having been refused
  // already.
  const ofNoDevice = { ...refused, caseItemId: 'gone', lastError: 'forbidden' };
  await database.batch([insert(pendingItemSecrets, refused), insert(pendingItemSecrets, ofNoDevice)]);
  await sync(device);
  // Counts no code as unsynced, although one is still in the table: a refused code waits to be
  // typed again and must not look like unfinished work.
  expect(await countUnsyncedWork(database)).toEqual({ changes: 0, uploads: 0, codes: 0 });
  const kept = await database.all(sql`SELECT * FROM ${pendingItemSecrets}`, pendingItemSecrets);
  // The code whose item exists is kept for retyping. The other has nothing it could be retyped
  // for, and is gone.
  expect(kept.map(({ caseItemId }) => caseItemId)).toEqual([itemId]);

  const typed = { type: 'pattern', value: new LockSecretValue('1-2-3-6') } as const;
  // Finds the waiting entry by its item and gives it a new value, after which an ordinary sync
  // sends it.
  await retypeItemSecret(database, itemId, typed);
  await sync(device);
  const revealed = await device.read(itemSecretApiProvider).reveal(caseId, itemId);
  expect(revealed.value.reveal()).toBe('1-2-3-6');
});

it('takes a photo and a code of a repair from somebody who works in another branch by then', async () => {
  const shop = await testShop();
  const [office, bench] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(office, 'owner');
  await shop.signIn(bench, 'technician');
  const { caseId, itemId } = await takeIn(office);
  // The bench needs the repair on the device before it can take a photo of it.
  for (const device of [office, bench]) await sync(device);
  const purpose = {
    attachableType: 'case_item',
    attachableId: itemId,
    kind: 'photo_intake',
    caseId,
  } as const;
  // The photo and the code below are made while the technician still belongs to the repair's
  // branch, and neither is sent before the move.
  await bench.read(attachmentStoreProvider).saveImage(purpose, photo);
  const database = bench.read(appDatabaseProvider);
  const code = {
    caseId,
    caseItemId: itemId,
    tenantId: sampleShop.id,
    secretType: 'pin',
    createdAt: 1,
  } as const;
  await database.run(insert(pendingItemSecrets, { ...code, secretValue: new LockSecretValue('2580') }));

  const branchIds = [sampleShop.branches[1].id];
  // The office replaces the technician's branches with the second one, while the bench has not
  // heard of it.
  await office.read(teamApiProvider).change(sampleStaff.technician.id, { branchIds });
  // This one pass has to deliver the old work and learn of the new branch, without dropping the
  // first because of the second.
  await sync(bench);
  const { database: store } = shop.context;
  expect(
    await store.all(sql`SELECT * FROM ${attachments} WHERE case_id = ${caseId}`, attachments),
  ).toHaveLength(1);
  expect(await store.all(sql`SELECT * FROM ${itemSecrets}`, itemSecrets)).toHaveLength(1);
  // Nothing may be left waiting, because the repair is now out of this member's reach.
  expect(await countUnsyncedWork(database)).toEqual({ changes: 0, uploads: 0, codes: 0 });
});

it('takes no row whose id would lead out of the folder of files', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'technician');
  // Written by hand and pushed through the API, because the device's own stores choose ids
  // themselves.
  const made = { op: 'create', entity: 'attachments', client_ts: '2026-03-01T09:00:00Z' };
  const changes = { kind: 'document', mime: 'text/plain' };
  // `nameOf` joins tenant and id with a slash, so this id would give `tenant/../../server.key`,
  // which resolves to `../server.key`, outside the folder.
  const operation = { ...made, op_id: newId(), entity_id: '../../server.key', changes };
  const push = { method: 'POST', path: '/api/v1/sync/push', body: { operations: [operation] } } as const;
  // The call as a whole succeeds. The refusal stands in the result of the single operation.
  expect(await device.read(apiClientProvider).call(push)).toMatchObject({
    results: [{ status: 'rejected', code: 'validation_failed' }],
  });
});
