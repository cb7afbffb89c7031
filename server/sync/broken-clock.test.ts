/*
 * Runs a device whose clock is wrong in several ways and checks the dates of its sales, which of
 * two edits wins, and how many backups are made. A shared setup stocks a shop and syncs the device
 * once, before its clock is moved. Each test then moves the clock, works, syncs, and compares the
 * dates with its own time, which goes on through pass whatever the device shows.
 */
import { expect, it } from 'vitest';
import { syncSessionProvider } from '#core/auth/session.ts';
import { checkAutoBackupNow } from '#core/backup/automatic/auto-backup.ts';
import { saveBackupPassword } from '#core/backup/automatic/backup-password.ts';
import { saveLocalBackupSettings } from '#core/backup/automatic/backup-settings.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { sales } from '#core/db/tables/sales.ts';
import { backupFoldersProvider } from '#core/device/capabilities.ts';
import { Container, override } from '#core/providers/index.ts';
import { clockProvider } from '#core/time/clock.ts';
import { dayOf } from '#core/time/day.ts';
import { DAY, HOUR, MINUTE } from '#core/time/durations.ts';
import { moveCaseStatus } from '#features/cases/data/workflow/move-case-status.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { memoryBackupFolders } from '#platform/backup-folders.ts';
import { serverContext } from '../context.ts';
import { writeReminders } from '../messages/reminders.ts';
import { misdatedRows } from '../testing/checks/misdated-rows.ts';
import { openCounter } from '../testing/open-counter.ts';

/** A computer whose clock breaks on 30 December at 18:00, an hour after it last heard from the server. */
async function shopAtNewYear() {
  const counter = await openCounter();
  // Months count from zero, so this is 30 December, 16:00 UTC. The hour passed below makes it
  // 17:00 UTC, which is 18:00 at UTC+1.
  counter.pass(Date.UTC(2026, 11, 30, 16) - counter.now());
  const caseId = await counter.stock(async (shop) => {
    const phone = { phone: '+213555123456', phoneDigits: '', nationalDigits: '' };
    const customerId = await shop.create(customers, { name: 'Zoé', primaryPhone: phone.phone });
    await shop.create(customerPhones, { customerId, ...phone });
    const repair = {
      customerId,
      reference: 'MNT-000001',
      currency: 'DZD',
      receivedAt: shop.now,
      trackingToken: 't',
    };
    return shop.create(cases, { ...repair, status: 'completed', statusChangedAt: shop.now });
  });
  const till = counter.beside('karim');
  const { device } = till;
  // Has to come before the clock is moved: this is the contact with the server from which the
  // device can go on counting.
  await device.sync('good');
  counter.pass(HOUR);
  const folders = memoryBackupFolders([], device.now);
  // The backup code gets a container of its own, on the device's database and clock, so a wrong
  // clock reaches backups as it does sales.
  const app = new Container([
    override(appDatabaseProvider, () => device.database),
    override(clockProvider, () => device.now),
    override(backupFoldersProvider, () => folders),
    override(syncSessionProvider, () => ({ tenantId: 'shop', userId: 'karim', branchId: undefined })),
  ]);
  await saveLocalBackupSettings(app, { autoEnabled: true });
  await saveBackupPassword(app, 'brise-marine');
  return {
    ...counter,
    till,
    device,
    caseId,
    /** Sells something, and returns when that was by the sale, and whether the screens count it as today's. */
    async sell() {
      const sale = someSale({ id: newId(), tenders: [{ method: 'cash', amount: 500 }] });
      await device.writer.transaction(recordSale, sale);
      const { soldAt } = await till.read(sales, sale.id);
      return { id: sale.id, soldAt, isTodays: dayOf(soldAt) === dayOf(device.now()) };
    },
    async backUp() {
      await checkAutoBackupNow(app);
      return (await folders.list(undefined)).length;
    },
  };
}

it('dates work from the last moment it knows while the clock shows 2015, and rightly once it is set', async () => {
  const { device, till, sell, pass, now, backUp, caseId, server } = await shopAtNewYear();
  const start = now();
  await sell();
  expect(await backUp()).toBe(1);
  // setClock takes the distance from the right time, so this makes the clock show midnight UTC on
  // 1 January 2015.
  await device.setClock(Date.UTC(2015, 0, 1) - now());
  await device.restart();
  const first = await sell();
  expect(first.isTodays).toBe(true);
  expect(first.soldAt).toBeGreaterThanOrEqual(start);
  const soldAt = now();
  // From 17:00 UTC this leads to 07:00 UTC on 31 December, a new day, so a second backup is
  // expected.
  pass(14 * HOUR);
  expect(await backUp()).toBe(2);
  await device.writer.transaction(moveCaseStatus, { caseId, to: 'ready_for_pickup' });
  // The clock is set before the server can be reached, and somebody sells before the app has noticed.
  device.ahead = 0;
  const last = await sell();
  // A precision of -3 allows a difference of less than 500 milliseconds.
  expect(last.soldAt).toBeCloseTo(now(), -3);
  await device.sync('good');
  await device.sync('good');
  // The sale made under the wrong clock has to end up within a minute of its true time, while the
  // one made after the clock was set keeps its date.
  expect(Math.abs((await till.read(sales, first.id)).soldAt - soldAt)).toBeLessThan(MINUTE);
  expect((await till.read(sales, last.id)).soldAt).toBe(last.soldAt);
  // The range begins an hour before start because the shop was stocked at 16:00 UTC.
  expect(await misdatedRows(server.database, { start: start - HOUR, end: now() })).toEqual([]);
  pass(8 * DAY);
  const context = serverContext({ database: server.database, now });
  expect(await writeReminders(context, 'shop', 'https://shop.example')).toBe(1);
});

it('keeps the order of days without a connection on which the clock began in 2015 each morning', async () => {
  const { device, till, sell, pass, now, caseId } = await shopAtNewYear();
  const { customerId } = await till.read(cases, caseId);
  const startDay = async () => {
    await device.setClock(Date.UTC(2015, 0, 1) - now());
    await device.restart();
  };
  const rename = (name: string) => device.writer.update(customers, customerId!, { name });
  await startDay();
  pass(5 * HOUR);
  await rename('Yesterday');
  const first = await sell();
  pass(17 * HOUR);
  await startDay();
  pass(HOUR);
  // By the raw clock this edit is at 01:00 and yesterday's at 05:00 of the same 2015 day, so
  // comparing those times would let the older name win.
  await rename('Today');
  const soldAt = now();
  const last = await sell();
  pass(HOUR);
  await device.sync('good');
  await device.sync('good');
  expect(await till.read(customers, customerId!)).toMatchObject({ name: 'Today' });
  expect(Math.abs((await till.read(sales, last.id)).soldAt - soldAt)).toBeLessThan(MINUTE);
  expect((await till.read(sales, first.id)).soldAt).toBe(first.soldAt);
});

// In the first case the clock shows 05:00 UTC on 1 January 2027, 36 hours after 17:00 on 30
// December. In the second the day stays the same.
it.each([
  ['a day in the future, and back over New Year', DAY + 12 * HOUR],
  ['an hour in the future, and back', HOUR],
])('loses no figure and no backup: %s', async (_, ahead) => {
  const { device, till, sell, pass, now, backUp, server } = await shopAtNewYear();
  const start = now();
  await backUp();
  await device.setClock(ahead);
  const early = await sell();
  await device.setClock(0);
  const { soldAt, isTodays } = await sell();
  expect([soldAt, isTodays]).toEqual([expect.closeTo(now(), -3), true]);
  pass(DAY);
  expect(await backUp()).toBe(2);
  await device.sync('good');
  await device.sync('good');
  // It is 17:00 UTC on 31 December by now. In the first case the time that the clock showed for
  // this sale lies twelve hours after that and would fail.
  expect((await till.read(sales, early.id)).soldAt).toBeLessThanOrEqual(now());
  expect(await misdatedRows(server.database, { start: start - HOUR, end: now() })).toEqual([]);
});
