import { expect, it, onTestFinished } from 'vitest';
import { testFolder } from '../host/test-host.ts';
import { sampleStaff } from '../server/sample/sample-shops.ts';
import { startShopServer } from '../server/start-shop-server.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { press } from './steps.ts';

it.skipIf(!hasBrowser)('signs a lost device out from another one, and has it ask to be erased', async () => {
  const server = await startShopServer({ folder: await testFolder(), port: 0 });
  onTestFinished(() => server.close());
  const lost = await newDevice(server.address, { width: 390, member: sampleStaff.technician });
  const counter = await newDevice(server.address);

  await press(counter, 'users.account.menu');
  await counter.getByTestId('users.account.profile').click();
  await counter.getByTestId('users.profile.devices').click();
  await counter.getByRole('radio', { name: 'Tous les appareils' }).check();
  const card = counter.getByTestId(/^users\.devices\.row\./).filter({ hasText: sampleStaff.technician.name });
  await card.getByRole('button', { name: "Révoquer l'accès hors ligne" }).click();
  await counter.getByTestId('users.devices.wipe').check();
  await counter.getByTestId('users.devices.confirm').click();
  await card.getByText('Révoqué', { exact: true }).waitFor();

  // Its next call to the server is enough.
  await lost.reload();
  await lost.getByTestId('auth.wipe.confirm').click();
  await lost.getByTestId('auth.blocked.hint').waitFor();
  expect(await lost.getByRole('navigation').count()).toBe(0);
});
