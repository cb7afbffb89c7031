/*
 * Tries deactivating and reactivating a part from a device whose idea of the stock is out of date.
 * The part is written straight into the server's database, and the device's actions then go
 * through the real calls. A listener plays the member who answers the confirmation, refusing the
 * first time and agreeing the second.
 */
import { expect, it } from 'vitest';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { parts } from '#core/db/tables/parts.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { openModalsProvider } from '#core/ui/modal/open-modals.ts';
import { readPart } from '#features/parts/data/catalogue/part-detail.ts';
import { partMatchesProvider } from '#features/parts/data/catalogue/part-list.ts';
// biome-ignore lint/style/noRestrictedImports: what is tried is what the screen asks
import { activatePart } from '#features/parts/screens/actions/activate-part.ts';
// biome-ignore lint/style/noRestrictedImports: what is tried is what the screen asks
import { deactivatePart } from '#features/parts/screens/actions/deactivate-part.ts';
import { sampleShop } from '../sample/sample-shops.ts';
import { ShopWriter } from '../store/shop-writer.ts';
import { testShop } from '../testing/test-shop.ts';

it('hides a part from the catalogue, asks first where pieces have arrived meanwhile, and offers it where it is looked for', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  const { database } = shop.context;
  // Created on the server after the device has signed in, so the device has not stored this part
  // yet.
  const id = await database.transaction((tx) =>
    new ShopWriter(tx, sampleShop.id, 1).create(parts, { name: 'Écran', qtyCache: 2 }),
  );
  const viewer = someViewer({ tenantId: sampleShop.id });
  const known = (await readPart(database, viewer, id))!;

  const asked: unknown[] = [];
  counter.listen(openModalsProvider, ([modal]) => {
    if (modal?.phase !== 'open') return;
    asked.push(modal.id);
    // The first question is answered with false, each later one with true.
    modal.settle(asked.length > 1);
    counter.set(openModalsProvider, []);
  });
  // The device claims a stock of 0 while the server has 2, so it is the server's refusal that
  // leads to the question.
  const hide = async () => {
    await deactivatePart(counter, { ...known, qtyCache: 0 });
    return (await readPart(counter.read(appDatabaseProvider), viewer, id))?.isActive;
  };
  // Undefined, not true: the refused attempt changes nothing and the device still has no copy of
  // the part. After the second attempt it has one, which is inactive.
  expect(await hide()).toBeUndefined();
  expect(await hide()).toBe(false);
  expect(asked).toHaveLength(2);

  const offered = (inactiveOnly: boolean) =>
    counter.load(partMatchesProvider({ search: known.name, inactiveOnly, limit: 3 }));
  // The search separates inactive parts from active ones, so reactivating moves the part from one
  // result to the other.
  const { rows } = await offered(true);
  expect(rows.map((part) => part.id)).toEqual([id]);
  await activatePart(counter, rows[0]!);
  expect(await offered(true)).toMatchObject({ count: 0 });
  expect((await offered(false)).rows).toMatchObject([{ id, isActive: true }]);
});
