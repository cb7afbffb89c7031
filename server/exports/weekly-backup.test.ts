/*
 * Runs the hourly work against a test shop whose clock is moved by hand, and checks when weekly
 * backups are made, skipped, retried and expired. Each test saves a schedule on the owner's
 * device, then steps through time and compares the statuses listed after each step. The steps add
 * up, so changing one moves all later ones.
 */
import { expect, it, vi } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { exportsApiProvider } from '#core/export/exports-api.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { HOUR } from '#core/time/durations.ts';
import { backupScheduleProvider, saveBackupSchedule } from '#features/backup/data/backup-schedule.ts';
import { doHourlyWork } from '../hourly-work.ts';
import { notifications } from '../store/server-tables.ts';
import { type TestShop, testShop } from '../testing/test-shop.ts';

/**
 * The spaces around the address are there to show that saving trims them.
 */
const weekly = { weekly: true, weekday: 'mon', email: ' amel@example.com ' } as const;

/** The time in the shop is 10:00 on Sunday, 1 March 2026. */
async function ownersDevice(shop: TestShop) {
  const device = shop.newDevice();
  await shop.signIn(device, 'owner');
  const api = device.read(exportsApiProvider);
  const log: string[] = [];
  const hourLater = async (hours = 1) => {
    // Waits for the sync, because a running request would find its token expired afterwards.
    await device.read(syncEngineProvider).requestSync();
    // The clock jumps first and the work then runs once, however many hours were passed: 15 hours
    // mean one run at the end, not 15.
    shop.pass(hours * HOUR);
    await doHourlyWork({ ...shop.context, log: (line) => log.push(line) }, shop.address);
    return (await api.listBackups()).map(({ status }) => status);
  };
  return { device, api, log, hourLater };
}

it('makes a backup each week in the night of the chosen day, and mails that it is there', async () => {
  const shop = await testShop();
  const { device, api, log, hourLater } = await ownersDevice(shop);
  await saveBackupSchedule(device, weekly);
  const saved = { weekly: true, weekday: 'mon', email: 'amel@example.com' };
  expect(await device.load(backupScheduleProvider)).toEqual(saved);

  expect(await hourLater(15)).toEqual([]); // Monday, 01:00
  // It is exactly 02:00 now, and a due time equal to the present already counts.
  expect(await hourLater()).toEqual(['completed']);
  expect(log).toEqual([expect.stringMatching(/^Mail to amel@example\.com: the backup of Atelier Benali/)]);
  expect((await api.download((await api.listBackups())[0]!)).length).toBeGreaterThan(1000);
  // At 03:00 the week is marked as done, so no second backup is made.
  expect(await hourLater()).toHaveLength(1);
  const listed = async () => (await api.listBackups()).map(({ expired }) => expired);
  await hourLater(5 * 24);
  expect(await listed()).toEqual([false]);
  // The server was off at the time of the backup, so it is made later.
  expect(await hourLater(2 * 24 + 9)).toHaveLength(2);
  expect(await listed()).toEqual([false, true]);

  // Choosing today's weekday in the afternoon means next week.
  await saveBackupSchedule(device, { ...weekly, weekday: 'tue' });
  await saveBackupSchedule(device, weekly);
  expect(await hourLater()).toHaveLength(2);
  await saveBackupSchedule(device, { ...weekly, weekly: false });
  expect(await hourLater(8 * 24)).toHaveLength(2);
});

it('goes on each week once a clock that was ahead is set back', async () => {
  const shop = await testShop();
  const { device, hourLater } = await ownersDevice(shop);
  await saveBackupSchedule(device, weekly);
  expect(await hourLater(21 * 24)).toHaveLength(1);
  // The clock goes from 22 March back to 3 March. The week done last, that of 16 March, now lies
  // in the future, so it is ignored and the backup of 2 March is made.
  expect(await hourLater(-19 * 24)).toHaveLength(2);
  expect(await hourLater()).toHaveLength(2);
  expect(await hourLater(7 * 24)).toHaveLength(3);
});

it('tells the owner of a backup that fails, and tries again the next day', async () => {
  const shop = await testShop();
  const { device, hourLater } = await ownersDevice(shop);
  await saveBackupSchedule(device, weekly);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const full = vi.spyOn(shop.context.files, 'writePieces').mockRejectedValue(new Error('ENOSPC'));
  expect(await hourLater(16)).toEqual(['failed']);
  expect(await hourLater()).toEqual(['failed']);
  // The run at 03:00 must not try again, since the failure is only an hour old.
  expect(full).toHaveBeenCalledTimes(1);
  full.mockRestore();
  // Tuesday 01:00 is 23 hours after the failure, so nothing is tried although writing works again.
  // An hour later the full day is over, and the new backup replaces the failed one in the list.
  expect(await hourLater(22)).toEqual(['failed']);
  expect(await hourLater()).toEqual(['completed']);
  const told = await shop.context.database.all(
    sql`SELECT * FROM ${notifications} WHERE event LIKE 'backup%' ORDER BY created_at`,
    notifications,
  );
  expect(told.map(({ event }) => event)).toEqual(['backup_failed', 'backup_ready']);
});

it('takes a schedule from the owner alone, with an address that mail can reach', async () => {
  const shop = await testShop();
  const { device } = await ownersDevice(shop);
  for (const email of ['', 'amel']) {
    const refused = saveBackupSchedule(device, { ...weekly, email });
    await expect(refused).rejects.toMatchObject({ kind: 'validation', body: { errors: { email: [{}] } } });
  }
  const bench = shop.newDevice();
  await shop.signIn(bench, 'technician');
  // The same schedule is accepted from the owner in the other tests, so the refusal is due to the
  // role.
  await expect(saveBackupSchedule(bench, weekly)).rejects.toMatchObject({ code: 'owner_only' });
});
