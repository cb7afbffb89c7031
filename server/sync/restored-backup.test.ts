/*
 * Checks that a backup restored on another device brings back work the server may or may not have
 * received. Most tests follow one path: a device does some work, writes an encrypted backup and is
 * disposed of or replaced, then the next one signs in, restores the file and syncs. The order of
 * backup, sync and role change decides what each test proves, so moving one of these steps changes
 * its meaning. The results are then compared on the server, on a device, or on both, and exact
 * lists or counts show work that got lost as well as work that arrived twice.
 */
import { expect, it } from 'vitest';
import { localBackupProvider } from '#core/backup/local-backup.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { payments } from '#core/db/tables/payments.ts';
import { attachmentStoreProvider } from '#core/files/attachment-store.ts';
import type { Container } from '#core/providers/index.ts';
import { issueResolverProvider } from '#core/sync/issues/issue-resolver.ts';
import { countUnsyncedWork } from '#core/sync/local-shop-data.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { setExtraFees } from '#features/cases/data/edits/edit-prices.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { cancelCase } from '#features/cases/data/workflow/cancel.ts';
import { recordCasePayment } from '#features/payments/data/index.ts';
import { buyDevice } from '#features/used-devices/data/buying/buy-device.ts';
import { somePurchase } from '#features/used-devices/testing/some-purchase.ts';
import { sampleShop, sampleStaff } from '../sample/sample-shops.ts';
import { credentials, roles } from '../store/server-tables.ts';
import { openCounter } from '../testing/open-counter.ts';
import { testShop } from '../testing/test-shop.ts';

const phones = { Amel: '+213555000001', Yasmine: '+213555000002', Karim: '+213555000003' };
/**
 * The same bytes are compared after the restore, so the full image must come back unchanged, not
 * just a record of it.
 */
const photo = { bytes: new Uint8Array(100_000).fill(7), mime: 'image/jpeg' };

/** Takes a repair in offline, with a photo of its device. */
async function takeIn(device: Container, name: keyof typeof phones) {
  const intake = {
    id: newId(),
    customer: { name, phone: phones[name] },
    devices: [{ problem: 'Écran' }],
    priority: 'normal',
  } as const;
  const writer = device.read(syncWriterProvider);
  const { caseId } = await writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });
  // The photo hangs on the repair itself, so the attached record and the repair carry the same id.
  const purpose = { attachableType: 'case', attachableId: caseId, kind: 'photo_intake', caseId } as const;
  const photoId = await device.read(attachmentStoreProvider).saveImage(purpose, photo);
  return { caseId, photoId };
}

/**
 * Reads what the device itself has stored, so it also returns references that the server has not
 * heard of.
 */
const referencesOn = async (device: Container) =>
  (
    await device
      .read(appDatabaseProvider)
      .all(sql`SELECT * FROM ${cases} ORDER BY reference`, pick(cases, 'reference'))
  ).map(({ reference }) => reference);

it.each([
  { title: 'nothing of it', serverHas: 'nothing' },
  { title: 'all of it and more', serverHas: 'everything' },
])('brings unsent work back once where the server has got $title', async ({ serverHas }) => {
  // Both cases sync once before any work is done, so they differ only in whether the later work
  // reaches the server.
  const shop = await testShop();
  const server = shop.context.database;
  const lost = shop.newDevice();
  await shop.signIn(lost, 'owner');
  await lost.read(syncEngineProvider).requestSync();
  // Stopping the engine here, before the intake, keeps the repairs and the photo on this device.
  // In the other case it keeps running.
  if (serverHas === 'nothing') await lost.read(syncEngineProvider).stop();
  // The owner restores the backup, but somebody else did the work.
  const receptionist = sql`SELECT id FROM ${roles} WHERE name = 'receptionist' AND tenant_id = ${sampleShop.id}`;
  // The role has to change before the cashier signs in below, so that the intake is done by
  // somebody with fewer rights than the owner who restores it.
  await server.run(
    sql`UPDATE ${credentials} SET role_id = (${receptionist}) WHERE user_id = ${sampleStaff.cashier.id}`,
  );
  await shop.signIn(lost, 'cashier');
  const { photoId } = await takeIn(lost, 'Amel');
  await shop.signIn(lost, 'owner');
  const file = await lost.read(localBackupProvider).createEncryptedBackup('brise-marine');
  // This repair was taken in after the backup, and its customer has a receipt.
  await takeIn(lost, 'Yasmine');
  // Read before the device is gone. It holds the references of both repairs, including the one
  // that the backup does not contain.
  const onPaper = await referencesOn(lost);
  if (serverHas === 'everything') await lost.read(syncEngineProvider).requestSync();
  await lost.dispose();

  const next = shop.newDevice();
  await shop.signIn(next, 'owner');
  // Starts the first copy of the shop.
  next.read(syncEngineProvider);
  const manifest = await next.read(localBackupProvider).restore(file, 'brise-marine');
  // One customer and one repair: the intake that followed the backup must not be in the file.
  expect(manifest.rowCounts).toMatchObject({ customers: 1, cases: 1 });
  // This comes before the sync requested below. Where the server has nothing, the bytes can only
  // have come from the backup.
  expect(await next.read(attachmentStoreProvider).bytesFor(photoId, 'full')).toEqual(photo.bytes);
  // Taken in between the restore and the requested sync, when the device may not yet know which
  // references were given out after the backup.
  const latest = await takeIn(next, 'Karim');
  await next.read(syncEngineProvider).requestSync();

  // The customer who came after the backup can only return through the server, so the name is
  // expected in just one case. The list is sorted by name, and a customer brought back twice would
  // appear as an extra entry.
  const names = serverHas === 'everything' ? ['Amel', 'Karim', 'Yasmine'] : ['Amel', 'Karim'];
  for (const database of [server, next.read(appDatabaseProvider)]) {
    const found = await database.all(sql`SELECT * FROM ${customers} ORDER BY name`, pick(customers, 'name'));
    expect(found.map(({ name }) => name)).toEqual(names);
  }
  const repair = await server.first(sql`SELECT * FROM ${cases} WHERE id = ${latest.caseId}`, cases);
  // A customer may hold a receipt with one of the old references, so the new repair must not reuse
  // any of them, even one the server never received.
  expect(onPaper).not.toContain(repair?.reference);
  // Polled because uploads may still be running when the requested sync has finished.
  await expect
    .poll(() => countUnsyncedWork(next.read(appDatabaseProvider)))
    .toEqual({ changes: 0, uploads: 0, codes: 0 });
  const uploaded = await server.all(sql`SELECT * FROM ${attachments}`, attachments);
  // One photo comes from the backup and the other was taken on the next device. Both must have
  // reached the server.
  for (const id of [photoId, latest.photoId]) {
    expect(uploaded.find((file) => file.id === id)).toMatchObject({ uploadStatus: 'uploaded' });
  }
  await next.dispose();
});

it('keeps what is changed before the next device has met the server, and nothing that was given up since', async () => {
  const shop = await testShop();
  const lost = shop.newDevice();
  await shop.signIn(lost, 'owner');
  await lost.read(syncEngineProvider).requestSync();
  const writer = lost.read(syncWriterProvider);
  const renamed = await writer.create(customers, { name: 'Amel' });
  const deleted = await writer.create(customers, { name: 'Karim' });
  // The customer has no credit, so the server refuses the payment, and the owner discards it.
  const credit = { amount: 500, currency: 'DZD', method: 'customer_credit', type: 'partial' } as const;
  const received = { receivedAt: shop.context.now(), receivedBy: sampleStaff.owner.id };
  await writer.create(payments, { ...credit, ...received, number: 'PAY-000001', customerId: renamed });
  // Made before the sync, so the file still holds both customers and the payment as unsent, though
  // the server hears of them right afterwards.
  const file = await lost.read(localBackupProvider).createEncryptedBackup('brise-marine');
  await lost.read(syncEngineProvider).requestSync();
  const refused = sql`SELECT * FROM ${outboxOps} WHERE state = 'rejected'`;
  const operation = await lost.read(appDatabaseProvider).first(refused, outboxOps);
  // The discard happens after the backup. The restored file therefore still contains the payment,
  // and the final count of 0 shows that it does not return.
  await lost.read(issueResolverProvider)(operation!, 'discard');
  await lost.dispose();

  const next = shop.newDevice();
  await shop.signIn(next, 'owner');
  await next.read(localBackupProvider).restore(file, 'brise-marine');
  // The rename and the deletion are made on restored rows before the next sync. They must win over
  // the older state, which both the file and the server have.
  await next.read(syncWriterProvider).update(customers, renamed, { name: 'Amel Nour' });
  await next.read(syncWriterProvider).delete(customers, deleted);
  await next.read(syncEngineProvider).requestSync();
  for (const database of [shop.context.database, next.read(appDatabaseProvider)]) {
    const found = await database.all(
      sql`SELECT * FROM ${customers} WHERE deleted_at IS NULL`,
      pick(customers, 'name'),
    );
    // Exactly one customer may be left: the renamed one. The old name, or the deleted customer
    // coming back, would fail here.
    expect(found).toEqual([{ name: 'Amel Nour' }]);
    expect(await countRows(database, sql`${payments}`)).toBe(0);
  }
  await next.dispose();
});

it('lets the next device take back what the server had heard from the lost one after its backup', async () => {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  const customer = { name: 'Amel', phone: phones.Amel };
  const { caseId } = await counter.act((tx) =>
    saveIntake(
      tx,
      { id: newId(), customer, devices: [{ problem: 'Écran' }], priority: 'normal' },
      { currency: 'DZD', isOffline: false },
    ),
  );
  // The second device needs the repair before it can add a fee and a deposit to it.
  await bench.sync();
  const { device } = bench;
  const fee = { id: newId(), type: 'other', label: 'Colle', amount: 2000 } as const;
  await device.writer.transaction(setExtraFees, caseId, [fee]);
  const payment = { id: newId(), caseId, amount: 3000, method: 'cash', type: 'deposit' } as const;
  await device.writer.transaction(recordCasePayment, payment);
  const backup = await device.backUp();
  // The fee and the deposit reach the server only after the backup, so the restored device holds
  // as unsent what the server already has.
  await device.sync('good');
  await device.replace(backup);
  // An empty list takes the fee of 2000 back, so the other device must end with extra fees of 0.
  await device.writer.transaction(setExtraFees, caseId, []);
  const cancellation = { caseId, reason: 'duplicate', paymentHandling: 'refund' } as const;
  await device.writer.transaction(cancelCase, cancellation);
  await bench.sync();
  await counter.sync();
  expect(await counter.read(cases, caseId)).toMatchObject({ status: 'cancelled', extraFees: 0 });
  // The deposit of 3000 and its refund of -3000 appear once each. Had the restored deposit been
  // stored again, there would be a third row.
  expect((await counter.all(payments)).map(({ amount }) => amount)).toEqual([3000, -3000]);
});

it('takes what a member did on a lost device, though they may not do that any more and send it from the next one', async () => {
  const shop = await testShop();
  const server = shop.context.database;
  const lost = shop.changedDevice();
  await shop.signIn(lost, 'owner');
  await shop.signIn(lost, 'cashier');
  await lost.read(syncWriterProvider).transaction(buyDevice, somePurchase({ id: newId() }));
  const file = await lost.read(localBackupProvider).createEncryptedBackup('brise-marine');
  await lost.dispose();

  const technician = sql`SELECT id FROM ${roles} WHERE name = 'technician' AND tenant_id = ${sampleShop.id}`;
  // The role changes after the purchase was backed up and before the cashier signs in on the next
  // device, so the work is sent under a role that differs from the one it was done with.
  await server.run(
    sql`UPDATE ${credentials} SET role_id = (${technician}) WHERE user_id = ${sampleStaff.cashier.id}`,
  );
  const next = shop.newDevice();
  await shop.signIn(next, 'owner');
  await shop.signIn(next, 'cashier');
  await next.read(localBackupProvider).restore(file, 'brise-marine');
  await next.read(syncEngineProvider).requestSync();
  // A count of 1 means that the purchase was neither refused nor booked twice.
  expect(await countRows(server, sql`${expenses} WHERE category = 'used_device_purchase'`)).toBe(1);
  await next.dispose();
});

it('brings back two lost devices, the second once the server has what the first had not sent', async () => {
  const shop = await testShop();
  const backups: Blob[] = [];
  for (const name of ['Amel', 'Karim']) {
    const lost = shop.newDevice();
    await shop.signIn(lost, 'owner');
    // No sync is requested on either device, so each backup carries one customer that the other
    // does not know.
    await lost.read(syncWriterProvider).create(customers, { name });
    backups.push(await lost.read(localBackupProvider).createEncryptedBackup('brise-marine'));
    await lost.dispose();
  }
  const next = shop.newDevice();
  await shop.signIn(next, 'owner');
  const restore = (file: Blob) => next.read(localBackupProvider).restore(file, 'brise-marine');
  next.read(syncEngineProvider);
  await restore(backups[0]!);
  await next.read(syncEngineProvider).requestSync();
  // The second restore is accepted although the device is already in use, because it has so far
  // made no records of its own.
  await restore(backups[1]!);
  await next.read(syncEngineProvider).requestSync();
  for (const database of [shop.context.database, next.read(appDatabaseProvider)]) {
    expect(await countRows(database, sql`${customers}`)).toBe(2);
  }
  await next.read(syncWriterProvider).create(customers, { name: 'Yasmine' });
  await next.read(syncEngineProvider).requestSync();
  // Now the device has created a customer itself, and the restore is refused even though a sync
  // was requested after that.
  await expect(restore(backups[1]!)).rejects.toThrow('notEmpty');
  await next.read(syncEngineProvider).stop();
  await next.dispose();
});

it('brings back a repair that was refused, and once more when somebody tried again', async () => {
  const counter = await openCounter();
  const { device, sync, all } = counter;
  const { member } = device;
  const intake = {
    id: newId(),
    customer: { name: 'Amel', phone: phones.Amel },
    devices: [{ problem: 'Écran' }],
    priority: 'normal',
  } as const;
  await device.writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });
  const backup = await device.backUp();
  // Without the owner's rights the intake is refused. The backup above was made earlier, so it
  // holds the repair as not yet sent.
  device.member = { ...member, isOwner: false };
  await sync();
  // Trying again changes nothing while the member still lacks the rights, so the result is false.
  expect(await device.settle((await device.refused())[0]!, 'retry')).toBe(false);
  await device.replace(backup);
  // The restored repair is sent again and refused again, because the member has not changed. That
  // gives the next retry something to settle.
  await sync();
  device.member = { ...device.member, isOwner: true };
  expect(await device.settle((await device.refused())[0]!, 'retry')).toBe(true);
  await sync();
  // Matching against a list also checks its length, so the repair must exist exactly once, with
  // nothing left to send.
  expect(await all(cases)).toMatchObject([{ id: intake.id, localDirty: false }]);
});
