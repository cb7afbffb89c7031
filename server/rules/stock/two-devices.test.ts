/*
 * Checks that two devices which write stock changes without hearing of each other end up with the
 * same quantity, price and state of a part. Each test opens a shelf of five pieces with an
 * `office` and a `bench` handle, lets them act in a chosen order, then syncs office, bench and
 * office again before it compares both. The order of the calls is the order of events, as each
 * write first moves the clock on, while the order of the syncs decides what the server hears
 * first. A scenario may therefore tell the server of a later event before an earlier one.
 */
import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { DAY, HOUR } from '#core/time/durations.ts';
import {
  type Counted,
  closeCount,
  recordCounted,
  startCount,
} from '#features/parts/data/counts/write-count.ts';
import { adjustStock, type StockAdjustment } from '#features/parts/data/stock/adjust-stock.ts';
import { receiveStock } from '#features/parts/data/stock/receive-stock.ts';
import { takeBackDelivery } from '#features/parts/data/stock/take-back-delivery.ts';
import { openCounter } from '../../testing/open-counter.ts';
import { shopRules } from '../index.ts';
import { settle } from '../settle.ts';

/**
 * A margin of 10,000 basis points is 100 %, so the selling price is twice the buying price: 900 +
 * 900 = 1800. The price tests below rely on this when they expect `later * 2`, or 2400 for 1200.
 */
const prices = { buyPrice: 900, priceMode: 'margin', marginBp: 10_000, sellPrice: 1800 } as const;

/** Two devices that know of five screens in stock. One hour passes before each of their actions. */
async function openShelf() {
  const counter = await openCounter();
  // The part is created without a quantity. Its five pieces come from the opening movement, so the
  // rules have to settle in the same piece of work before a device reads the stock.
  const partId = await counter.stock(async (shop) => {
    const id = await shop.create(parts, { name: 'Écran', ...prices });
    const found = { partId: id, type: 'initial', qty: 5, unitCost: prices.buyPrice } as const;
    await shop.create(stockMovements, { ...found, occurredAt: shop.now });
    await settle(shop, shopRules.rules);
    return id;
  });
  const [office, bench] = [counter, counter.beside('karim')].map(({ device, read }) => {
    // Every change in this file goes through here. Moving the clock first keeps any two writes an
    // hour apart, so no scenario depends on how equal times are ordered.
    const write: SyncWriter['transaction'] = (work, ...given) => {
      counter.pass(HOUR);
      return device.writer.transaction(work, ...given);
    };
    const adjust = (change: StockAdjustment['change']) =>
      write(adjustStock, { partId, change, reason: 'lost' });
    // A count takes either a `total`, which states how many there are, or `more`, which adds to
    // what was counted. Several scenarios turn on this difference.
    const record = (countId: string, counted: Counted) => write(recordCounted, { countId, partId, counted });
    // These functions close over their device and use no `this`, so the tests can take `sync`,
    // `part` or `movements` out of the handle and call them alone.
    return {
      device,
      sync: () => device.sync('good'),
      lose: () => adjust({ by: -1 }),
      find: (qty: number) => adjust({ to: qty }),
      receive: (qty: number, unitCost = 900) => write(receiveStock, { lines: [{ partId, qty, unitCost }] }),
      async takeBack() {
        // No order is given, so the device must know of just one delivery when it takes one back.
        // The opening stock has the type `initial` and is not found here.
        const bought = sql`SELECT * FROM ${stockMovements} WHERE type = 'purchase'`;
        const { batchId } = (await device.database.first(bought, stockMovements))!;
        return write(takeBackDelivery, { partId, batchId: batchId! });
      },
      start: (zeroUncounted = false) => write(startCount, zeroUncounted),
      count: (countId: string, total: number) => record(countId, { total }),
      async scan(countId: string, pieces: number) {
        // Each piece is a write of its own, so scanning six pieces also takes six hours on the
        // clock.
        for (let scanned = 0; scanned < pieces; scanned++) await record(countId, { more: 1 });
      },
      validate: (countId: string) => write(closeCount, countId, 'completed'),
      // This is what the device itself has stored, so it shows another device's changes only after
      // a sync.
      stock: async () => (await read(parts, partId)).qtyCache,
      deactivate: () => write((tx) => tx.update(parts, partId, { isActive: false })),
      part: () => read(parts, partId),
      movements: () =>
        device.database.all(sql`SELECT * FROM ${stockMovements} ORDER BY occurred_at, id`, stockMovements),
    };
  });
  // Without this the bench would start with no knowledge of the part, and its first changes would
  // have nothing to refer to.
  await bench!.sync();
  return { office: office!, bench: bench! };
}

type Shelf = Awaited<ReturnType<typeof openShelf>>;

/** A count that both devices know. */
async function startTogether({ office, bench }: Shelf, zeroUncounted = false): Promise<string> {
  const countId = await office.start(zeroUncounted);
  // The office has to send the count before the bench can fetch it, so these two syncs cannot
  // change places.
  await office.sync();
  await bench.sync();
  return countId;
}

// Each row holds the name of the scenario, the quantity that both devices must show at the end,
// and the steps that lead there.
it.each<[string, number, (shelf: Shelf) => Promise<unknown>]>([
  [
    'a new quantity is entered by somebody who has not heard of a broken piece',
    4,
    async ({ office, bench }) => {
      await bench.lose();
      // The office still believes in five, so its entry looks like one piece less. Adding up both
      // changes would give 5 - 1 - 1 = 3, but the four it saw already lacked the broken piece.
      await office.find(4);
      await office.sync();
    },
  ],
  [
    'a new quantity is heard of after the piece that broke before',
    4,
    async ({ office, bench }) => {
      await bench.lose();
      await bench.sync();
      await office.find(4);
    },
  ],
  [
    'a piece breaks after a new quantity was entered',
    3,
    async ({ office, bench }) => {
      await office.find(4);
      // The loss comes after the entry and counts on top of it, 4 - 1 = 3, although the server
      // hears of the loss first.
      await bench.lose();
      await bench.sync();
    },
  ],
  [
    'each scans some of the ten that there are',
    10,
    async (shelf) => {
      const { office, bench } = shelf;
      const countId = await startTogether(shelf);
      await bench.scan(countId, 6);
      await office.scan(countId, 4);
      await office.sync();
      await bench.sync();
      // Fetches the bench's six scans, so that the office closes the count with 6 + 4 = 10.
      await office.sync();
      await office.validate(countId);
    },
  ],
  [
    'one types how many there are, and the other finds one more',
    8,
    async (shelf) => {
      const { office, bench } = shelf;
      const countId = await startTogether(shelf);
      await bench.scan(countId, 3);
      // A typed total replaces the three scanned before it, and later scans add to it: 7 + 1 = 8,
      // not 3 + 7 + 1 = 11.
      await office.count(countId, 7);
      await bench.scan(countId, 1);
      await bench.sync();
      await office.sync();
      await office.validate(countId);
    },
  ],
  [
    'one validates before the other could send what they scanned',
    6,
    async (shelf) => {
      const { office, bench } = shelf;
      const countId = await startTogether(shelf, true);
      await bench.scan(countId, 6);
      // The office closes the count with nothing in it, which would set the stock to 0. The six
      // scans were made earlier and must still count when they arrive.
      await office.validate(countId);
      await office.sync();
    },
  ],
  [
    'each scans some of ten in a count of their own, and one validates both',
    10,
    async ({ office, bench }) => {
      await office.scan(await office.start(true), 6);
      const second = await bench.start(true);
      await bench.scan(second, 4);
      for (const { sync } of [office, bench, office]) await sync();
      // Only the bench's count is closed, yet the office's six pieces belong to the result as
      // well: 6 + 4 = 10.
      await office.validate(second);
    },
  ],
  [
    'each scans some of ten in a count of their own, and validates it',
    10,
    async ({ office, bench }) => {
      const first = await office.start(true);
      const second = await bench.start(true);
      await office.scan(first, 6);
      await bench.scan(second, 4);
      await office.validate(first);
      await office.sync();
      await bench.validate(second);
    },
  ],
  [
    'one validates a count of their own, after the other has found all there are',
    6,
    async ({ office, bench }) => {
      const first = await office.start(true);
      const second = await bench.start(true);
      await office.scan(first, 6);
      await office.validate(first);
      await office.sync();
      // The bench's count is empty and sets uncounted parts to zero, but it must not wipe out the
      // six that the office found while it was open.
      await bench.validate(second);
    },
  ],
  [
    'each counts them in a count of their own',
    3,
    async ({ office, bench }) => {
      const first = await office.start();
      const second = await bench.start();
      await office.count(first, 3);
      // Both find two pieces fewer than five. Booking that twice would leave 5 - 2 - 2 = 1.
      await bench.count(second, 3);
      // The later count reaches the server first.
      await bench.validate(second);
      await bench.sync();
      await office.validate(first);
    },
  ],
  [
    'both count them in the same count',
    4,
    async ({ office, bench }) => {
      const countId = await office.start();
      await office.sync();
      await bench.sync();
      await bench.count(countId, 3);
      // The later total wins, although the bench sends its 3 after the office has sent its 4.
      await office.count(countId, 4);
      await office.sync();
      await bench.sync();
      await office.validate(countId);
      await bench.validate(countId);
    },
  ],
  [
    'one counts after the other took a piece, and told nobody until later',
    4,
    async ({ office, bench }) => {
      await bench.lose();
      const countId = await office.start();
      await office.count(countId, 4);
      await office.validate(countId);
      await office.sync();
    },
  ],
  [
    'one counts nothing at all, before the other received a delivery',
    3,
    async ({ office, bench }) => {
      await office.validate(await office.start(true));
      // The delivery is later than the closed count, so the shelf goes from 5 to 0 and then to 3.
      await bench.receive(3);
      await bench.sync();
    },
  ],
  [
    'a delivery comes, and a piece breaks, while one counts and finds nothing',
    200,
    async ({ office, bench }) => {
      const countId = await office.start(true);
      await bench.receive(200);
      // The lost piece is taken to be one of the old five. Of 5 + 200 - 1 = 204 the count writes
      // off the remaining four old ones, which leaves 200 and not 199.
      await bench.lose();
      await bench.sync();
      await office.validate(countId);
    },
  ],
  [
    'that is told only after the count was validated',
    200,
    async ({ office, bench }) => {
      const countId = await office.start(true);
      await bench.receive(200);
      await bench.lose();
      await office.validate(countId);
      await office.sync();
    },
  ],
  [
    'more pieces go while one counts than there were, and a delivery comes',
    3,
    async ({ office, bench }) => {
      const countId = await office.start(true);
      await bench.receive(4);
      // Six losses use up the five old pieces and one of the delivery, 5 + 4 - 6 = 3, so the empty
      // count has nothing left to write off.
      for (let count = 0; count < 6; count++) await bench.lose();
      await bench.sync();
      await office.validate(countId);
    },
  ],
  [
    'a delivery comes before one counts, and after the other began to, who tells so only later',
    3,
    async ({ office, bench }) => {
      await office.start(true);
      await bench.receive(3);
      // The bench's count begins after the delivery, but the office's began before it. The three
      // pieces stay, as for any delivery that comes during a count.
      await bench.validate(await bench.start(true));
      await bench.sync();
    },
  ],
  [
    'both take back the same delivery',
    5,
    async ({ office, bench }) => {
      await office.receive(3);
      await office.sync();
      await bench.sync();
      await office.takeBack();
      // The second return must have no effect: 5 + 3 - 3 = 5, not 2.
      await bench.takeBack();
    },
  ],
  [
    'one counts by a clock that is a day behind',
    4,
    async ({ bench }) => {
      // By this clock the count lies before the opening stock, yet it has to apply to it.
      bench.device.ahead = -DAY;
      const countId = await bench.start();
      await bench.count(countId, 4);
      await bench.validate(countId);
    },
  ],
  [
    'one counts after the other lost a piece tomorrow, by a clock that is ahead',
    4,
    async ({ office, bench }) => {
      bench.device.ahead = DAY;
      await bench.lose();
      await bench.sync();
      await office.sync();
      // The office already knows of the loss, which is dated later than this count. Applying it
      // again after the count would give 3.
      const countId = await office.start();
      await office.count(countId, 4);
      await office.validate(countId);
    },
  ],
])('has what lies on the shelf when %s', async (_name, onShelf, work) => {
  const shelf = await openShelf();
  await work(shelf);
  const { office, bench } = shelf;
  // The office syncs twice because its first sync cannot bring what the bench sends after it.
  for (const { sync } of [office, bench, office]) await sync();
  expect([await office.stock(), await bench.stock()]).toEqual([onShelf, onShelf]);
  expect(await bench.device.refusedRows()).toEqual(new Set());
});

it.each([
  [1000, 1200],
  [1000, 900],
  [900, 1200],
])('costs what the latest delivery did, not the last one heard of: %i, then %i', async (earlier, later) => {
  const { office, bench } = await openShelf();
  await bench.receive(2, earlier);
  await office.receive(1, later);
  // The office goes first, so the server hears of the later delivery before the earlier one.
  for (const { sync } of [office, bench, office]) await sync();
  for (const { part, movements } of [office, bench]) {
    expect(await part()).toMatchObject({ buyPrice: later, sellPrice: later * 2 });
    // The movements are in the order in which they happened.
    expect((await movements()).map(({ qtyAfter }) => qtyAfter)).toEqual([5, 7, 8]);
  }
});

it.each([
  ['newer', 'office'],
  ['newer', 'bench'],
  ['earlier', 'office'],
  ['earlier', 'bench'],
] as const)(
  'keeps the price of a colleague’s %s delivery when a mistyped one is taken back, and the shop hears first of the %s',
  async (order, first) => {
    const shelf = await openShelf();
    const { office, bench } = shelf;
    // This delivery stays unsent until the bench has taken back its own, so the bench cannot yet
    // know which price to return to.
    if (order === 'earlier') await office.receive(1, 1200);
    await bench.receive(2, 90_000);
    if (order === 'newer') {
      await bench.sync();
      await office.sync();
      await office.receive(1, 1200);
    }
    await bench.takeBack();
    await shelf[first].sync();
    for (const { sync } of [office, bench, office]) await sync();
    for (const { part } of [office, bench]) {
      // The two mistyped pieces are gone and the colleague's one remains, 5 + 1 = 6, at twice its
      // cost of 1200.
      expect(await part()).toMatchObject({ buyPrice: 1200, sellPrice: 2400, qtyCache: 6 });
    }
  },
);

it('shows a part again that was delivered before somebody deactivated it, though they heard of that later', async () => {
  const { office, bench } = await openShelf();
  await bench.receive(2);
  // The deactivation is the later write, so going by time alone would hide a part with seven
  // pieces in stock.
  await office.deactivate();
  for (const { sync } of [office, bench, office]) await sync();
  for (const { part } of [office, bench]) expect(await part()).toMatchObject({ isActive: true, qtyCache: 7 });
});
