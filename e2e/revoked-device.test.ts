/*
 * Has one device of a shop revoke another and order its data erased. The lost device is cut off
 * from the server while it takes a repair in, so it holds work that nobody else has. Once
 * connected again, it must warn of that loss, ask for confirmation and end up blocked.
 */
import { expect, it, onTestFinished } from 'vitest';
import { testFolder } from '../host/test-host.ts';
import { startShopServer } from '../server/start-shop-server.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { press, says } from './steps.ts';
import { takeIn } from './take-in.ts';

it.skipIf(!hasBrowser)('has a lost device say what goes with it, before it is erased from afar', async () => {
  const server = await startShopServer({ folder: await testFolder(), port: 0 });
  onTestFinished(() => server.close());
  const lost = await newDevice(server.address, { width: 390 });
  const counter = await newDevice(server.address);
  const ofServer = `${server.address}/**`;
  // Set only after the device has signed in, which went through the server. From here on its
  // requests there fail, and the intake stays on the device.
  await lost.context().route(ofServer, (route) => route.abort());
  await takeIn(lost);
  await lost.getByText(/MNT-/).first().waitFor();

  await press(counter, 'users.account.menu');
  await counter.getByTestId('users.account.profile').click();
  await counter.getByTestId('users.profile.devices').click();
  await counter.getByRole('radio', { name: 'Tous les appareils' }).check();
  // Leaves out the counter's own row. The clicks on this card need exactly one match, which is the
  // lost device.
  const card = counter.getByTestId(/^users\.devices\.row\./).filter({ hasNotText: 'Cet appareil' });
  await card.getByRole('button', { name: "Révoquer l'accès hors ligne" }).click();
  await counter.getByTestId('users.devices.wipe').check();
  await counter.getByTestId('users.devices.confirm').click();
  await card.getByText('Révoqué', { exact: true }).waitFor();

  // Its next call to the server is enough.
  await lost.context().unroute(ofServer);
  await lost.reload();
  await says(lost, 'auth.wipe.pending', 'modifications non synchronisées seront perdues');
  await press(lost, 'auth.wipe.confirm');
  await press(lost, 'tvx-confirm-danger.confirm');
  await lost.getByTestId('auth.blocked.hint').waitFor();
  // The hint alone would not show that the app is closed: its navigation has to be gone as well.
  expect(await lost.getByRole('navigation').count()).toBe(0);
});
