/*
 * Follows a single used device through sales, voided sales and a seizure, and checks who owns it
 * once the devices have synced. Two members can sell the same piece while neither has heard of the
 * other, so the order of the syncs decides which sale keeps it. The helpers `sell` and `takeBack`
 * go through the same writer as the app's own actions, which means that a device's local refusal
 * is tested as well.
 */
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { DAY } from '#core/time/durations.ts';
import { defaultZone } from '#core/time/zone.ts';
import { readSales } from '#features/sales/data/history/sale-summary.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { DeviceNotForSale } from '#features/sales/data/sold-devices.ts';
import { voidSale } from '#features/sales/data/void-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { moveDevice } from '#features/used-devices/data/stock/move-device.ts';
import { disagreements } from '../../testing/checks/disagreements.ts';
import { openCounter } from '../../testing/open-counter.ts';
import type { SimulatedDevice } from '../../testing/simulated-device.ts';

const currency = 'DZD';

/**
 * The price is paid in full in cash. With a purchase price of 9000, the margin expected below is
 * 12,000 - 9000 = 3000.
 */
const sell = ({ writer }: SimulatedDevice, usedDeviceId: string) => {
  const phone = { usedDeviceId, name: 'Galaxy A54', unitPrice: 12_000 };
  const tenders = [{ method: 'cash', amount: 12_000 }] as const;
  return writer.transaction(recordSale, someSale({ id: newId(), lines: [phone], tenders }));
};

const takeBack = ({ writer }: SimulatedDevice, id: string) =>
  writer.transaction(voidSale, { id, reason: 'Vendu deux fois', zone: defaultZone });

it('leaves a used device to the sale that comes first, and has the other one taken back', async () => {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  const devices = [counter.device, bench.device];
  const usedDeviceId = await counter.stock((shop) =>
    shop.create(usedDevices, { reference: 'OCC-1', purchasePrice: 9000, currency, purchasedAt: 1 }),
  );
  // Without this sync the bench would not know the device it is about to sell.
  await bench.device.sync('good');

  // Sold before the other one, but synced after it. The sale that the server hears first keeps the
  // device, so this one will lack it.
  const late = await sell(counter.device, usedDeviceId);
  await expect(sell(counter.device, usedDeviceId)).rejects.toThrow(DeviceNotForSale);
  // Succeeds although the device is gone, because the bench has not yet heard of the sale at the
  // counter.
  const first = await sell(bench.device, usedDeviceId);
  for (const device of [bench.device, ...devices, ...devices]) await device.sync('good');
  expect(await disagreements(counter.server.database, devices)).toEqual([]);
  for (const { database } of devices) {
    // Reads with costs visible, since the margin is compared, and with a condition that is true
    // for all sales.
    const found = await readSales(database, { seesCosts: true }, sql`1`);
    expect(new Map(found.map(({ id, lacksDevice, margin }) => [id, [lacksDevice, margin]]))).toEqual(
      new Map([
        [late.id, [true, 3000]],
        [first.id, [false, 3000]],
      ]),
    );
  }

  // The second sale may only arrive days later.
  counter.pass(2 * DAY);
  // Voids the sale that never got the device. It must stay sold to the other one, which the check
  // on the bench confirms after the syncs.
  await takeBack(counter.device, late.id);
  for (const device of [...devices, ...devices]) await device.sync('good');
  expect(await counter.read(sales, late.id)).toMatchObject({ status: 'voided' });
  expect(await bench.read(usedDevices, usedDeviceId)).toMatchObject({ status: 'sold' });
});

it('has a used device back once its sale is voided, and not before', async () => {
  const counter = await openCounter();
  const usedDeviceId = await counter.stock((shop) =>
    shop.create(usedDevices, { reference: 'OCC-1', purchasePrice: 9000, currency, purchasedAt: 1 }),
  );
  const { id } = await sell(counter.device, usedDeviceId);
  await counter.device.sync('good');
  const { soldAt } = await counter.read(sales, id);
  expect(await counter.read(usedDevices, usedDeviceId)).toMatchObject({ status: 'sold', soldAt });
  await takeBack(counter.device, id);
  // Checked before the next sync, so voiding the sale must release the device at once and not only
  // when the server has answered.
  expect(await counter.read(usedDevices, usedDeviceId)).toMatchObject({ status: 'in_stock', soldAt: null });
  await counter.device.sync('good');
  expect(await disagreements(counter.server.database, [counter.device])).toEqual([]);
  // Selling it again is itself the check: this would throw if the device were still taken.
  await sell(counter.device, usedDeviceId);
});

it('has a used device sold that comes back from the authorities, if somebody had sold it before', async () => {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  const id = await counter.stock((shop) =>
    shop.create(usedDevices, { reference: 'OCC-1', purchasePrice: 9000, currency, purchasedAt: 1 }),
  );
  await bench.device.sync('good');
  const sale = await sell(bench.device, id);
  // The bench's sale has not been synced yet, so the seizure is recorded first and the sale
  // arrives for a device that is already seized.
  await counter.act((tx) => moveDevice(tx, { id, move: 'seize', reason: 'PV 12/2026' }));
  await bench.device.sync('good');
  // The release must not put the device back in stock, because the sale that came in meanwhile
  // still claims it.
  await counter.act((tx) => moveDevice(tx, { id, move: 'release', reason: '' }));
  const { status, saleLineId } = await counter.read(usedDevices, id);
  // The device holds only the id of a sale line, so the line is read to learn which sale it
  // belongs to.
  const line = await counter.server.database.first(
    sql`SELECT * FROM ${saleLines} WHERE id = ${saleLineId}`,
    saleLines,
  );
  expect([status, line?.saleId]).toEqual(['sold', sale.id]);
});
