/*
 * Checks that a device still knows the shop's address, legal details and logo without the server,
 * and that an upload cannot become the logo. The first test loads them while the server runs,
 * shuts it down and carries the stored files over to a second device. The second test sends a tiny
 * file of the kind `logo` as a technician.
 */
import { expect, it } from 'vitest';
import { sessionControllerProvider } from '#core/auth/session.ts';
import { newId } from '#core/data/new-id.ts';
import { fileStoreProvider } from '#core/device/capabilities.ts';
import { attachmentApiProvider } from '#core/files/attachment-api.ts';
import { shopIdentityProvider } from '#core/shop/shop-identity.ts';
import { documentShopProvider } from '#documents/document-shop.ts';
import { sampleLogo } from '../sample/sample-logo.ts';
import { sampleShop } from '../sample/sample-shops.ts';
import { testShop } from '../testing/test-shop.ts';

it('gives devices what documents say of the shop, for when they are alone', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  const restarted = shop.newDevice();
  const session = await shop.signIn(device, 'owner');
  const { name, address, legal } = sampleShop;
  const known = { address, legal, logo: new Uint8Array(sampleLogo.bytes) };
  // Has to come before the shutdown, as the files copied below are there only once the device has
  // loaded them.
  expect(await device.load(shopIdentityProvider)).toEqual(known);

  shop.shutDown();
  const disk = device.read(fileStoreProvider);
  const sameDisk = restarted.read(fileStoreProvider);
  for (const file of await disk.list('shop_identity')) {
    await sameDisk.write(file.name, (await disk.read(file.name))!);
  }
  // This device gets the session handed over instead of signing in, so its answer can come only
  // from that and the copied files.
  restarted.set(sessionControllerProvider, { status: 'signedIn', session });
  expect(await restarted.load(documentShopProvider)).toMatchObject({ name, ...known });
});

it('lets nobody who sees a repair put a file of it on all papers', async () => {
  const shop = await testShop();
  const bench = shop.newDevice();
  await shop.signIn(bench, 'technician');
  const id = newId();
  // No case has this new id. The answer is still `forbidden`, because `receiveFile` refuses the
  // kind before it looks for the owner.
  const fields = { id, attachable_type: 'case', attachable_id: newId(), kind: 'logo' };
  const sent = bench
    .read(attachmentApiProvider)
    .upload({ id, path: '/api/v1/attachments', fields }, { bytes: new Uint8Array(1), mime: 'image/png' });
  await expect(sent).rejects.toMatchObject({ kind: 'forbidden' });
});
