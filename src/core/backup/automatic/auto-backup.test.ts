/*
 * Tests the daily backup with folders held in memory and a backup whose content is merely the
 * password. Most tests call the check directly and move a clock of their own, which leaves out the
 * scheduler with its start delay and its pause after a failure. The last test runs the scheduler
 * itself on fake timers. Settings, password and last run live in the container, so each test
 * builds a new one.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { syncSessionProvider } from '#core/auth/session.ts';
import { backupFoldersProvider } from '#core/device/capabilities.ts';
import { Container, override, state } from '#core/providers/index.ts';
import { deviceClockProvider } from '#core/time/clock.ts';
import { HOUR } from '#core/time/durations.ts';
import { memoryBackupFolders } from '#platform/backup-folders.ts';
import { localBackupFilesProvider } from '../backup-files.ts';
import { localBackupProvider } from '../local-backup.ts';
import { autoBackupSchedulerProvider, checkAutoBackupNow } from './auto-backup.ts';
import { saveBackupPassword } from './backup-password.ts';
import { localBackupSettingsProvider, saveLocalBackupSettings } from './backup-settings.ts';
import { autoBackupLastRunProvider } from './last-run.ts';

const usb = '/media/usb';

/** A shop that wants a backup every day, on a drive that may be plugged in. */
async function setUp(drives = [usb]) {
  // This is 08:05 UTC, but the file names below are stamped one hour later, in the shop's local
  // time.
  let time = Date.UTC(2026, 2, 31, 8, 5);
  let failure: Error | undefined;
  const folders = memoryBackupFolders(drives, () => time);
  const device = new Container([
    override(deviceClockProvider, () => () => time),
    override(backupFoldersProvider, () => folders),
    override(syncSessionProvider, () => ({ tenantId: 'shop', userId: 'amel', branchId: undefined })),
    override(localBackupProvider, () => ({
      async createEncryptedBackup(password: string) {
        if (failure) throw failure;
        return new Blob([password]);
      },
    })),
  ]);
  await saveLocalBackupSettings(device, { autoEnabled: true, folder: usb });
  return {
    device,
    folders,
    pass: (duration: number) => {
      time += duration;
    },
    // Makes backups fail with the given error until it is called again without one.
    fail: (error?: Error) => {
      failure = error;
    },
    // Returns the last run on record, so after a check that had nothing to do it is still the
    // earlier run.
    async check() {
      await checkAutoBackupNow(device);
      return device.read(autoBackupLastRunProvider);
    },
    names: async (folder?: string) => (await folders.list(folder)).map(({ name }) => name),
  };
}

it('makes one backup a day, and tries again each hour until there is one', async () => {
  const { device, names, pass, fail, check } = await setUp();
  // A run without a password does not count as done, so the next check tries again on the same
  // day.
  expect(await check()).toMatchObject({ outcome: 'needsPassword' });
  await saveBackupPassword(device, 'brise-marine');
  fail(new Error('no room'));
  expect(await check()).toMatchObject({ outcome: 'failed' });
  fail();
  pass(HOUR);
  // An hour has passed since 08:05 UTC, so the local time in the name is 10:05.
  expect(await check()).toMatchObject({
    outcome: 'done',
    path: `${usb}/tolvan-ix-auto-20260331-1005.tvxbackup`,
  });
  pass(HOUR);
  await check();
  expect(await names(usb)).toHaveLength(1);
  // The clock goes from 10:05 to 23:05 UTC, which is 00:05 on 1 April locally. The second backup
  // is due because the local day has changed, though the UTC day has not.
  pass(13 * HOUR);
  await check();
  expect(await names(usb)).toHaveLength(2);
  await saveLocalBackupSettings(device, { autoEnabled: false });
  pass(24 * HOUR);
  await check();
  expect(await names(usb)).toHaveLength(2);
});

it('writes to the folder of the app while the drive is away', async () => {
  const { device, names, check } = await setUp([]);
  await saveBackupPassword(device, 'brise-marine');
  const run = await check();
  expect(run).toMatchObject({ outcome: 'doneInFallback' });
  // Without an argument, names lists the app's own folder, where the backup went after the missing
  // drive had refused it.
  expect(await names()).toHaveLength(1);
  expect(await device.load(localBackupFilesProvider)).toMatchObject([{ path: run?.path, isAuto: true }]);
});

it('keeps the latest automatic backups, those made by hand, and always the one just written', async () => {
  const { device, folders, names, check } = await setUp();
  await saveBackupPassword(device, 'brise-marine');
  await saveLocalBackupSettings(device, { keepCount: 2 });
  const others = [
    'tolvan-ix-20250101-0900.tvxbackup',
    'tolvan-ix-auto-20260101-0900.tvxbackup',
    // Another device wrote at the same time, and one whose clock is ahead.
    'tolvan-ix-auto-20260331-0905.tvxbackup',
    'tolvan-ix-auto-20990101-0900.tvxbackup',
  ];
  for (const name of others) await folders.write(usb, name, new Blob(['theirs']));
  const run = await check();
  // The name for 09:05 is taken, so the second try appends -2.
  expect(run?.path).toBe(`${usb}/tolvan-ix-auto-20260331-0905-2.tvxbackup`);
  // With two to keep, the new backup takes one place and the other goes to the highest name, that
  // of 2099. The automatic ones of January and 09:05 are deleted, while the one made by hand does
  // not count.
  expect(await names(usb)).toEqual([others[0], others[3], 'tolvan-ix-auto-20260331-0905-2.tvxbackup']);
});

it('holds the number of backups to keep within bounds', async () => {
  const { device } = await setUp();
  // The lower bound matters to the pruning, which slices from keepCount - 1: a 0 would become
  // slice(-1) and delete just the oldest backup.
  for (const [given, kept] of [
    [0, 1],
    [1000, 365],
  ] as const) {
    await saveLocalBackupSettings(device, { keepCount: given });
    expect(device.read(localBackupSettingsProvider).keepCount).toBe(kept);
  }
});

it('begins 45 seconds after the start, and tries a failed one again after an hour, whoever takes a turn', async () => {
  vi.useFakeTimers({ now: Date.UTC(2026, 2, 31, 8) });
  // Registered at once, so that the real timers return even if an expectation fails.
  onTestFinished(() => void vi.useRealTimers());
  const member = state('member', () => 'amel');
  let tries = 0;
  const device = new Container([
    override(syncSessionProvider, (ref) => ({ tenantId: 'shop', userId: ref.watch(member) })),
    override(localBackupProvider, () => ({
      createEncryptedBackup() {
        tries += 1;
        return Promise.reject(new Error('no room'));
      },
    })),
  ]);
  await saveLocalBackupSettings(device, { autoEnabled: true });
  await saveBackupPassword(device, 'brise-marine');
  // Nobody calls the scheduler. Listening to it builds it, and that sets its timers.
  device.listen(autoBackupSchedulerProvider, () => {});
  const after = async (seconds: number) => {
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    return tries;
  };
  // The seconds add up: the checks fall at 44 and 46 seconds, on either side of the first try at
  // 45.
  expect(await after(44)).toBe(0);
  expect(await after(2)).toBe(1);
  // Only the member changes and the shop stays, so the scheduler keeps its timers.
  device.set(member, 'karim');
  expect(await after(600)).toBe(1);
  // The hourly check at 3,600 seconds comes 3,555 seconds after the failure. That is beyond the
  // pause of 0.9 hours, or 3,240 seconds, whereas a full hour's pause would have skipped it.
  expect(await after(3600)).toBe(2);
  await device.dispose();
});
