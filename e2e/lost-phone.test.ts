/*
 * Takes in a repair on a phone that cannot reach the server, saves a backup there with a password,
 * and restores it on a second device. That second device never gets its first copy from the
 * server, so the repair it shows at the end can only come from the backup file.
 */
import { expect, it, onTestFinished } from 'vitest';
import { importExportPath } from '#features/settings/index.ts';
import { testFolder } from '../host/test-host.ts';
import { startShopServer } from '../server/start-shop-server.ts';
import { hasBrowser, openInBrowser, runApp } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { signIn } from './sign-in.ts';
import { open, press } from './steps.ts';
import { takeIn } from './take-in.ts';

const password = 'brise-marine';

it.skipIf(!hasBrowser)('gives the next phone what a lost one had not sent', async () => {
  const server = await startShopServer({ folder: await testFolder(), port: 0 });
  onTestFinished(() => server.close());
  const lost = await newDevice(server.address, { width: 390 });
  // Every request to the server fails from here on, so the repair stays on this phone.
  await lost.context().route(`${server.address}/**`, (route) => route.abort());
  await takeIn(lost);
  await lost.getByText(/MNT-/).first().waitFor();
  await open(lost, importExportPath);
  await press(lost, 'local-backup-save');
  await lost.getByTestId('backup-password').fill(password);
  await lost.getByTestId('backup-password-confirmation').fill(password);
  const saved = lost.waitForEvent('download');
  await press(lost, 'backup-password-confirm');
  const backup = await (await saved).path();

  const { address } = await runApp(await testFolder(), server.address);
  const next = await openInBrowser(address, 390);
  // The first copy of the shop takes its time.
  await next.context().route(`${server.address}/api/v1/sync/snapshot`, () => {});
  // Not awaited yet: the snapshot request is left without an answer, so the sign-in is still open
  // while the backup is restored, and is awaited only after that.
  const letIn = signIn(next);
  const choosing = next.waitForEvent('filechooser');
  await press(next, 'first-sync-restore');
  await (await choosing).setFiles(backup);
  await next.getByTestId('backup-password').fill(password);
  await press(next, 'backup-password-confirm');
  await letIn;
  await next.getByRole('navigation').getByRole('button', { name: 'Réparations' }).click();
  await next.getByText('Zoubida Aït-Kaci').first().waitFor();
  expect(await next.getByText(/MNT-/).count()).toBeGreaterThan(0);
});
