/*
 * Fills a cart with two parts, a used device and a free line, sends it through `keptCart` and a
 * draft store, and checks what `openKeptCart` gives back at three moments. The time is passed in
 * as a number, with the cart kept at 0. The steps build on each other: the deleted part and then
 * the recorded sale stay in the database for the checks after them.
 */
import { expect, it } from 'vitest';
import { parts } from '#core/db/tables/parts.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { someRow } from '#core/db/test-database.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { testDraftStore } from '#core/shop/test-draft-store.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { HOUR } from '#core/time/durations.ts';
import { findPartByCode } from '#features/parts/data/index.ts';
import { findDeviceByCode } from '#features/used-devices/data/index.ts';
import {
  addFreeLine,
  addPart,
  addUsedDevice,
  emptyCart,
  removeLine,
  setCashReceived,
  setCustomer,
} from './cart.ts';
import { cartFormat, keptCart, openKeptCart } from './kept-cart.ts';

it('goes on in another window with the cart of a customer who still waits, until it was sold', async () => {
  const { db, writer } = testWriter();
  const viewer = someViewer();
  for (const id of ['cable', 'cover']) await db.run(someRow(parts, { id, sku: id, sellPrice: 70_000 }));
  await db.run(someRow(usedDevices, { id: 'galaxy', reference: 'OCC-000014', askingPrice: 4_000_000 }));
  let cart = emptyCart('sale', 'DZD');
  for (const code of ['cable', 'cover']) cart = addPart(cart, (await findPartByCode(db, viewer, code))!, 2);
  cart = addUsedDevice(cart, (await findDeviceByCode(db, viewer, 'OCC-000014'))!);
  cart = addFreeLine(cart, { name: 'Adaptateur', unitPrice: 30_000, qty: 1 });
  cart = setCustomer(cart, { id: 'amel', name: 'Amel', phone: null });
  cart = setCashReceived(cart, 5_000_000);

  const store = testDraftStore(cartFormat, db).start();
  await store.save(keptCart(cart, 0));
  // One more than HOUR is too late, while exactly HOUR, as used below, is still in time.
  expect(await openKeptCart(db, viewer, store, HOUR + 1)).toBeUndefined();
  await writer.delete(parts, 'cover');
  // `removeLine` gives the expected cart because the cash share must shrink along with the lines.
  expect(await openKeptCart(db, viewer, store, HOUR)).toEqual(removeLine(cart, 'part:cover:retail'));

  // This row has the id of the cart, which is what `isSaved` looks for.
  await db.run(someRow(sales, { id: 'sale' }));
  expect(await openKeptCart(db, viewer, store, HOUR)).toBeUndefined();
});
