/*
 * Follows one repair from a device without a connection into a backup file, and through a second
 * device to the server. The server's count tells how far it came: 0 while only devices and the
 * file have it, and 1 after the second device has synchronised.
 */
import { expect, it } from 'vitest';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { testFolder } from '../host/test-host.ts';
import { openSampleShop } from '../server/sample/sample-shops.ts';
import { testShop } from '../server/testing/test-shop.ts';
import { hasBrowser, openInBrowser, runApp } from './run-app.ts';
import { newDevice, synchronise } from './shop-device.ts';
import { signIn } from './sign-in.ts';
import { open, press } from './steps.ts';
import { takeIn } from './take-in.ts';

it.skipIf(!hasBrowser)('gives the next device what a lost one never sent, and sends it once', async () => {
  const shop = await testShop();
  await openSampleShop(shop.context);
  shop.letTimePass();
  const repairs = () => countRows(shop.context.database, sql`${cases}`);

  const lost = await newDevice(shop.address, { width: 390 });
  shop.cutLine();
  await takeIn(lost);
  await lost.getByTestId('intake-submit').waitFor({ state: 'detached' });
  await open(lost, '/settings/import-export');
  await press(lost, 'local-backup-save');
  await lost.getByTestId('backup-password').fill('brise-marine');
  await lost.getByTestId('backup-password-confirmation').fill('brise-marine');
  const [saved] = await Promise.all([lost.waitForEvent('download'), press(lost, 'backup-password-confirm')]);
  const file = await saved.path();
  // Closed before the line is back, so this device can no longer send the repair itself.
  await lost.close();
  expect(await repairs()).toBe(0);
  shop.cutLine(false);

  const { address } = await runApp(await testFolder(), shop.address);
  const next = await openInBrowser(address, 390);
  // The first copy of the shop takes its time, and then the connection is lost.
  const asked = next.waitForRequest('**/sync/snapshot');
  // The handler neither answers nor passes the request on, so the first copy hangs until the
  // routes are removed.
  await next.context().route(`${shop.address}/api/v1/sync/snapshot`, () => {});
  // Awaited only after the restore, because the copy that follows the sign-in hangs.
  const opened = signIn(next);
  const restore = async (password: string) => {
    const [chooser] = await Promise.all([
      next.waitForEvent('filechooser'),
      press(next, 'first-sync-restore'),
    ]);
    await chooser.setFiles(file);
    await next.getByTestId('backup-password').fill(password);
    await press(next, 'backup-password-confirm');
  };
  // The line is cut only once the copy was asked for, as the sign-in before it needs the server.
  await asked;
  shop.cutLine();
  // A space instead of the hyphen must be refused, and the same file can then be tried again.
  await restore('brise marine');
  await next.getByText('Mot de passe incorrect.').waitFor();
  await restore('brise-marine');
  await next.getByText('Sauvegarde restaurée').waitFor();
  await opened;
  // The connection can be down for days.
  await next.reload();
  await next.getByRole('navigation').getByRole('button', { name: 'Réparations' }).click();
  await next.getByText('Zoubida Aït-Kaci').waitFor();
  expect(await repairs()).toBe(0);

  await next.context().unrouteAll();
  shop.cutLine(false);
  await synchronise(next);
  // Polled, as the repair may arrive a little later. Sent twice as two repairs, it would count 2.
  await expect.poll(repairs).toBe(1);
});
