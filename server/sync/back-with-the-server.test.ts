/*
 * Signs in at the server, then offline as the same member, writes a customer, and signs in at the
 * server again to see that customer arrive there. The first sign-in is needed because the offline
 * one takes its member from the device's own user list.
 */
import { expect, it } from 'vitest';
import { deviceUserListProvider } from '#core/auth/device-users.ts';
import { signInOffline } from '#core/auth/offline-sign-in.ts';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { testShop } from '../testing/test-shop.ts';

it('sends what was done without the server as soon as its member is back with it', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'owner');
  const [member] = await device.read(deviceUserListProvider).load();
  await signInOffline(device, member!);
  await device.read(syncWriterProvider).create(customers, { name: 'Yasmine' });
  // Signing in at the server is enough to send changes that were made before the app was restarted.
  device.read(syncEngineProvider);
  await shop.signIn(device, 'owner');
  const sent = () => shop.context.database.all(sql`SELECT * FROM ${customers}`, customers);
  // Nothing here waits for the sync to end, so the server is asked repeatedly.
  await expect.poll(sent).toMatchObject([{ name: 'Yasmine' }]);
  await device.dispose();
});
