/*
 * Lets two devices work on one shelf of five screens and expects both to end with the number that
 * really lies there, whichever of them syncs first. `openShelf` builds the shelf and gives each
 * device the same few actions. A row of the table holds the expected stock and the work, and the
 * shared body then syncs and compares the cached stock of both. Where a row syncs matters as much
 * as what it counts, because that decides what a device knew when it wrote.
 */
import { expect, it } from 'vitest';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { DAY, HOUR } from '#core/time/durations.ts';
import { closeCount, recordCounted, startCount } from '#features/parts/data/counts/write-count.ts';
import { adjustStock } from '#features/parts/data/stock/adjust-stock.ts';
import { receiveStock } from '#features/parts/data/stock/receive-stock.ts';
import { openCounter } from '../../testing/open-counter.ts';

/** Two devices that know of five screens on the shelf. An hour passes before each thing that one of them does. */
async function openShelf() {
  const counter = await openCounter();
  const partId = await counter.stock(async (shop) => {
    const id = await shop.create(parts, { name: 'Écran', buyPrice: 900 });
    await shop.create(stockMovements, { partId: id, type: 'initial', qty: 5, occurredAt: shop.now });
    return id;
  });
  const [office, bench] = [counter, counter.beside('karim')].map(({ device, read }) => {
    // Evaluated as an argument of the action, so the hour passes just before it is written. The
    // time is read from the acting device, whose clock a row may have shifted.
    const at = () => {
      counter.pass(HOUR);
      return device.now();
    };
    return {
      device,
      sync: () => device.sync('good'),
      lose: () => adjustStock(device.writer, { partId, change: { by: -1 }, reason: 'lost' }, at()),
      receive: (qty: number) =>
        receiveStock(device.writer, { lines: [{ partId, qty, unitCost: 900 }] }, at()),
      start: (zeroUncounted = false) => startCount(device.writer, zeroUncounted, at()),
      count: (countId: string, total: number) =>
        recordCounted(device.writer, { countId, partId, counted: { total } }, at()),
      validate: (countId: string) => closeCount(device.writer, countId, 'completed'),
      stock: async () => (await read(parts, partId)).qtyCache,
    };
  });
  await bench!.sync();
  return { office: office!, bench: bench! };
}

type Shelf = Awaited<ReturnType<typeof openShelf>>;

it.each<[string, number, (shelf: Shelf) => Promise<unknown>]>([
  [
    'each in a count of their own',
    3,
    async ({ office, bench }) => {
      // Neither device knows of the other's count. If both corrections of 3 - 5 = -2 were kept,
      // the stock would end at 1.
      const first = await office.start();
      const second = await bench.start();
      await office.count(first, 3);
      await bench.count(second, 3);
      // Who counted last is heard first.
      await bench.validate(second);
      await bench.sync();
      await office.validate(first);
    },
  ],
  [
    'both in the same count',
    4,
    async ({ office, bench }) => {
      const countId = await office.start();
      await office.sync();
      await bench.sync();
      // The bench counts an hour before the office but syncs after it, so the older 3 must not
      // replace the 4.
      await bench.count(countId, 3);
      await office.count(countId, 4);
      await office.sync();
      await bench.sync();
      await office.validate(countId);
      await bench.validate(countId);
    },
  ],
  [
    'one of them after the other took a piece, and told nobody until later',
    4,
    async ({ office, bench }) => {
      // The loss is dated before the count but arrives after it. The count of 4 already lacks that
      // piece, so taking it off again would give 3.
      await bench.lose();
      const countId = await office.start();
      await office.count(countId, 4);
      await office.validate(countId);
      await office.sync();
    },
  ],
  [
    'one of them nothing at all, before the other received a delivery',
    3,
    async ({ office, bench }) => {
      // Nothing is counted, so closing empties the shelf. The three pieces come an hour later but
      // are synced first, and must survive: 5 - 5 + 3 = 3.
      await office.validate(await office.start(true));
      await bench.receive(3);
      await bench.sync();
    },
  ],
  [
    'one by a clock that is a day behind',
    4,
    async ({ bench }) => {
      // By this clock the count lies before the initial five pieces. Retold in that order, the
      // stock would be 4 + 5 = 9.
      bench.device.ahead = -DAY;
      const countId = await bench.start();
      await bench.count(countId, 4);
      await bench.validate(countId);
    },
  ],
  [
    'one after the other lost a piece tomorrow, by a clock that is ahead',
    4,
    async ({ office, bench }) => {
      // If the loss kept tomorrow's date, it would follow today's count and leave 4 - 1 = 3.
      bench.device.ahead = DAY;
      await bench.lose();
      await bench.sync();
      await office.sync();
      const countId = await office.start();
      await office.count(countId, 4);
      await office.validate(countId);
    },
  ],
])('has what lies on the shelf when two devices count: %s', async (_name, onShelf, work) => {
  const shelf = await openShelf();
  await work(shelf);
  const { office, bench } = shelf;
  // The office syncs twice, since its first turn comes before the bench has sent its last work.
  for (const { sync } of [office, bench, office]) await sync();
  expect([await office.stock(), await bench.stock()]).toEqual([onShelf, onShelf]);
  expect(await bench.device.refusedRows()).toEqual(new Set());
});
