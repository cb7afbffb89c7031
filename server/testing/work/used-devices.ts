/*
 * Simulates the trade in used devices: buying them, moving them from one status to another and
 * changing their asking price. Purchases supply the devices that the other work later picks from
 * the database. The new number in news serves as price and reason, which tells the changes apart.
 */
import { newId } from '#core/data/new-id.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { buyDevice } from '#features/used-devices/data/buying/buy-device.ts';
import { moveDevice } from '#features/used-devices/data/stock/move-device.ts';
import { type StatusMoveName, statusMoves } from '#features/used-devices/data/stock/status-moves.ts';
import { somePurchase } from '#features/used-devices/testing/some-purchase.ts';
import { offeredTo, one, type Work } from './work.ts';

const buy: Work = ({ writer, now, news }) =>
  writer.transaction(buyDevice, somePurchase({ id: newId(now), purchasePrice: news, askingPrice: null }));

/** Mostly returns the device to its seller, who pays back all of the money, a part of it or nothing. */
const moveOn: Work = async ({ writer, database, random, news }) => {
  // Any device that is not deleted may come up, even one that has already been returned.
  const device = await one({ tx: database, random }, usedDevices);
  if (!device) return;
  const others = Object.keys(statusMoves) as StatusMoveName[];
  const move = random.chance(0.5) ? 'returnToSeller' : random.pick(others);
  // For a device bought at 640 the refund is 640, 1 or 0. A device without a known price uses 2 in
  // place of the full amount.
  const amount = random.pick([device.purchasePrice ?? 2, 1, 0]);
  const refund = { amount, method: random.pick(['cash', 'card_tpe']) } as const;
  // The refund goes along with every move, not only with a return to the seller.
  await writer.transaction(moveDevice, { id: device.id, move, reason: `Motif ${news}`, refund });
};

const reprice: Work = async ({ writer, database, random, news }) => {
  const device = await one({ tx: database, random }, usedDevices);
  // A single row changes, so this goes straight through the writer without a transaction.
  if (device) await writer.update(usedDevices, device.id, { askingPrice: news });
};

export const usedDeviceWork = offeredTo(['used_devices.manage'], buy, buy, moveOn, moveOn, reprice);
