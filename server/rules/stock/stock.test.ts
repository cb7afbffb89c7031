/*
 * Checks what the server's stock rules make of work recorded at a counter: the pieces per part and
 * branch, the pieces reserved, and the costs and margins of repairs and sales. Each test opens its
 * own counter, prepares rows with `stock`, records work through `act` or the device's writer, and
 * then reads the resulting rows. Time moves on with `pass`, which matters because movements are
 * judged by when they occurred. Where a second device works `beside` the first, the order of the
 * `sync` calls decides whose work reaches the server first. `openRepair` and `openDrawer` build
 * the longer starting situations.
 */
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { parts } from '#core/db/tables/parts.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import { DAY } from '#core/time/durations.ts';
import { addDevice } from '#features/cases/data/edits/edit-devices.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { addCaseParts } from '#features/parts/data/repair/add-case-parts.ts';
import { markCasePartUsed, removeCasePart } from '#features/parts/data/repair/change-case-part.ts';
import { adjustStock } from '#features/parts/data/stock/adjust-stock.ts';
import { receiveStock } from '#features/parts/data/stock/receive-stock.ts';
import { takeBackDelivery } from '#features/parts/data/stock/take-back-delivery.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { openCounter } from '../../testing/open-counter.ts';

// The quantity is 4 - 1 + 3 + 2 = 8, of which 4 - 1 = 3 lie in the centre and 3 + 2 = 5 in the
// east. The adjustment right after the first delivery counts as a typing mistake, so that delivery
// weighs 3 pieces, not 4: (3 × 1000 + 3 × 1300) / 6 = 1150. With all 4 pieces it would be about
// 1129.
it('counts the pieces, branch by branch, and weighs what they cost', async () => {
  const counter = await openCounter();
  const partId = await counter.stock((shop) => shop.create(parts, { name: 'Écran', buyPrice: 1300 }));
  const moves = [
    { type: 'purchase', qty: 4, unitCost: 1000, branchId: 'centre' },
    { type: 'adjustment', qty: -1, unitCost: 1000, branchId: 'centre' },
    { type: 'purchase', qty: 3, unitCost: 1300, branchId: 'east' },
    // A returned part does not change the average cost, because it was bought before.
    { type: 'case_return', qty: 2, unitCost: 500, branchId: 'east', casePartId: 'line' },
  ] as const;
  await counter.act(async (tx) => {
    // The index gives each movement a time of its own, so that their order in time is that of the
    // list.
    for (const [index, move] of moves.entries()) {
      await tx.create(stockMovements, { ...move, partId, occurredAt: counter.now() + index });
    }
  });
  expect(await counter.read(parts, partId)).toMatchObject({
    qtyCache: 8,
    avgCost: 1150,
    branchQtyCache: '{"centre":3,"east":5}',
  });
});

// The deliveries are 4 pieces at 1000 and 8 at 1300, which together average 14,400 / 12 = 1200. A
// correction of -6 soon afterwards is taken off the later delivery and leaves 2 of its pieces: (4
// × 1000 + 2 × 1300) / 6 = 1100. In the other cases the pieces were really bought, or turned up
// again, so their cost keeps its full weight.
it.each([
  ['without pieces that were typed by mistake', [{ qty: -6, after: 0 }], 1100],
  [
    'with those that turn up after all',
    [
      { qty: -6, after: 0 },
      { qty: 6, after: 9 * DAY },
    ],
    1200,
  ],
  ['with those that were lost', [{ qty: -6, after: 0, reason: 'lost' }], 1200],
  ['with those that are missing long after', [{ qty: -6, after: 9 * DAY }], 1200],
] as const)('weighs what a delivery cost, %s', async (_, corrections, avgCost) => {
  const counter = await openCounter();
  const partId = await counter.stock((shop) => shop.create(parts, { name: 'Écran' }));
  const at = counter.now();
  // The movements are dated from `at` on, the last of them nine days later. Moving the clock by
  // ten days first keeps all of them in the past.
  counter.pass(10 * DAY);
  await counter.act(async (tx) => {
    const bought = { partId, type: 'purchase' } as const;
    await tx.create(stockMovements, { ...bought, qty: 4, unitCost: 1000, occurredAt: at });
    await tx.create(stockMovements, { ...bought, qty: 8, unitCost: 1300, occurredAt: at + 1 });
    for (const { after, ...correction } of corrections) {
      const occurredAt = at + 2 + after;
      await tx.create(stockMovements, { partId, type: 'adjustment', ...correction, occurredAt });
    }
  });
  expect(await counter.read(parts, partId)).toMatchObject({ avgCost });
});

it('corrects the stock by a validated count, as it was when the pieces were counted', async () => {
  const counter = await openCounter();
  const [counted, forgotten] = await counter.stock(async (shop) => {
    const made = [];
    for (const name of ['Écran', 'Batterie']) {
      const partId = await shop.create(parts, { name, qtyCache: 5 });
      await shop.create(stockMovements, { partId, type: 'initial', qty: 5, occurredAt: shop.now });
      made.push(partId);
    }
    return made;
  });
  // With `zeroUncounted`, completing the count also sets parts to 0 that have no line in it. That
  // is what happens to the second part here.
  const inventoryCountId = await counter.act((tx) =>
    tx.create(inventoryCounts, { startedAt: counter.now(), zeroUncounted: true }),
  );
  // The time of counting is kept before the clock moves, so the line reaches the shop together
  // with a loss that happened after it. The count must be compared with the 5 pieces of that
  // moment, not with the 4 that are left.
  const countedAt = counter.now();
  counter.pass(1000);
  await counter.act(async (tx) => {
    // This piece broke after the count.
    await tx.create(stockMovements, {
      partId: counted!,
      type: 'adjustment',
      qty: -1,
      occurredAt: counter.now(),
    });
    // The device sends zeros for the expected quantity and the difference. The server works out
    // both: 3 counted against 5 gives a difference of -2, and 3 - (-2) = 5 expected.
    const line = { expectedQty: 0, difference: 0, countedQty: 3, countedAt };
    await tx.create(inventoryCountLines, { ...line, inventoryCountId, partId: counted! });
  });
  // The line already shows its difference while the count is in progress, but no movement corrects
  // the stock until the count is completed.
  expect(await counter.all(inventoryCountLines)).toMatchObject([{ expectedQty: 5, difference: -2 }]);
  await counter.act((tx) => tx.update(inventoryCounts, inventoryCountId, { status: 'completed' }));
  // The correction of -2 takes effect at the time of counting and the broken piece leaves after
  // it: 5 - 2 - 1 = 2. Had the count been applied to the later stock, the result would be 3 and
  // the broken piece would be back.
  expect(await counter.read(parts, counted!)).toMatchObject({ qtyCache: 2 });
  expect(await counter.read(parts, forgotten!)).toMatchObject({ qtyCache: 0 });

  // A completed count has already corrected the stock, so it can no longer be cancelled. The
  // refusal leaves its corrections in place.
  await counter.act((tx) => tx.update(inventoryCounts, inventoryCountId, { status: 'cancelled' }));
  expect(await counter.refusal()).toBe('count_not_in_progress');
});

it('knows what a part cost that was used or sold, whoever takes it', async () => {
  const counter = await openCounter();
  const partId = await counter.stock((shop) => shop.create(parts, { name: 'Écran', buyPrice: 1300 }));
  // No case or device is created for these ids. The server's step for case parts accepts that,
  // because it refuses a line only if it finds the case or device and that one is deleted.
  const repair = { caseId: newId(), caseItemId: newId() };
  await counter.act(async (tx) => {
    // The device of a technician who may not see buying prices stores none.
    const line = { name: 'Écran', partId, qty: 2, buyPrice: 0, sellPrice: 5000, lineTotal: 10_000 };
    const casePartId = await tx.create(caseParts, { ...repair, ...line });
    // A cost of 0 is treated like an unknown one, so the server puts the part's buying price of
    // 1300 in its place, here and in the line of the repair.
    const movement = { partId, type: 'case_use', qty: -2, unitCost: 0 } as const;
    await tx.create(stockMovements, { ...movement, casePartId, occurredAt: counter.now() });
    const sale = { number: 'VTE-1', subtotal: 5000, total: 5000, currency: 'DZD', soldAt: counter.now() };
    const saleId = await tx.create(sales, sale);
    const sold = { saleId, partId, name: 'Écran', qty: 1, unitPrice: 5000, lineTotal: 5000 };
    // The sale line carries no cost at all and gets 1300 too, which makes the margin 5000 - 1300 =
    // 3700. As the sale is written row by row and not by `recordSale`, it brings no stock
    // movement, and the list below holds just that of the repair.
    await tx.create(saleLines, sold);
  });
  expect(await counter.all(sales)).toMatchObject([{ margin: 3700 }]);
  expect(await counter.all(caseParts)).toMatchObject([{ buyPrice: 1300 }]);
  expect(await counter.all(stockMovements)).toMatchObject([{ unitCost: 1300 }]);
});

it('charges repairs and sales for a part whose cost is said later', async () => {
  const counter = await openCounter();
  const partId = await counter.stock((shop) =>
    shop.create(parts, { name: 'Écran', buyPrice: null, avgCost: null }),
  );
  const repair = { caseId: newId(), caseItemId: newId() };
  const line = { name: 'Écran', partId, qty: 2, sellPrice: 5000, lineTotal: 10_000 };
  await counter.act(async (tx) => {
    const casePartId = await tx.create(caseParts, { ...repair, ...line });
    const movement = { partId, type: 'case_use', qty: -2, unitCost: null } as const;
    await tx.create(stockMovements, { ...movement, casePartId, occurredAt: counter.now() });
  });
  const tenders = [{ method: 'card_tpe', amount: 5000 }] as const;
  await counter.act((tx) =>
    recordSale(tx, someSale({ id: newId(), lines: [{ partId, unitPrice: 5000 }], tenders })),
  );
  // One movement comes from the repair and one from `recordSale`. Both must stay at null while
  // nobody has said a cost: a 0 would pass for a real price.
  expect(await counter.all(stockMovements)).toMatchObject([{ unitCost: null }, { unitCost: null }]);
  // Typing the buying price is enough to charge what has already left the stock: both movements,
  // the line of the repair, and the sale, whose margin becomes 5000 - 1300 = 3700.
  await counter.act((tx) => tx.update(parts, partId, { buyPrice: 1300 }));
  expect(await counter.all(stockMovements)).toMatchObject([{ unitCost: 1300 }, { unitCost: 1300 }]);
  expect(await counter.all(caseParts)).toMatchObject([{ buyPrice: 1300 }]);
  expect(await counter.all(sales)).toMatchObject([{ margin: 3700 }]);
});

it('keeps the parts that are planned for a repair, until it is cancelled', async () => {
  const counter = await openCounter();
  const { partId, caseId } = await counter.stock(async (shop) => {
    const customerId = await shop.create(customers, { name: 'Amel' });
    const intake = { reference: 'MNT-1', trackingToken: 't', currency: 'DZD', receivedAt: 1 };
    const partId = await shop.create(parts, { name: 'Écran' });
    return { partId, caseId: await shop.create(cases, { ...intake, customerId, statusChangedAt: 1 }) };
  });
  const planned = { partId, name: 'Écran', qty: 2, sellPrice: 0, lineTotal: 0, state: 'planned' } as const;
  await counter.act((tx) => tx.create(caseParts, { ...planned, caseId, caseItemId: newId() }));
  // Planned pieces are reserved but have not left the stock. The reservation follows the state of
  // the case, so cancelling the case frees the pieces though the line itself is not touched.
  expect((await counter.read(parts, partId)).reservedQtyCache).toBe(2);
  await counter.act((tx) => tx.transition(cases, caseId, 'cancelled'));
  expect((await counter.read(parts, partId)).reservedQtyCache).toBe(0);
});

/** A shop with five screens and a repair, for which `plan` reserves two of them. */
async function openRepair() {
  const counter = await openCounter();
  const partId = await counter.stock(async (shop) => {
    const id = await shop.create(parts, { name: 'Écran', sellPrice: 900 });
    await shop.create(stockMovements, { partId: id, type: 'initial', qty: 5, occurredAt: shop.now });
    return id;
  });
  const caseId = newId();
  const customer = { name: 'Amel', phone: '+213555123456' };
  const intake = { id: caseId, customer, devices: [{ problem: 'Écran' }], priority: 'normal' } as const;
  const { writer } = counter.device;
  // The intake goes through the device's writer with no sync after it, so a test that needs the
  // repair on the server or on a second device has to sync first.
  await writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });
  const [device] = await counter.all(caseItems);
  const planned = { caseId, caseItemId: device!.id, parts: [{ partId, qty: 2 }], state: 'planned' } as const;
  // `plan` is a function, so that a test can choose when it runs: twice in a row, or in the middle
  // of a sync. Each call adds a line of its own with 2 pieces.
  return { counter, partId, caseId, plan: () => writer.transaction(addCaseParts, planned) };
}

/** A repair and a part, of which there are five pieces. `take` sells one and adds one to the repair. */
async function openDrawer(method: string, cost: number | null) {
  // `plan` is not called here, so the repair starts without parts, and `charged` sees just the
  // lines that `take` adds.
  const { counter, caseId } = await openRepair();
  const [device] = await counter.all(caseItems);
  const partId = await counter.stock(async (shop) => {
    await shop.create(tenantSettings, { section: 'stock', values: `{"stock.cost_method":"${method}"}` });
    // The part and its first five pieces get the same cost. With null, a later delivery is the
    // first to say what those pieces cost.
    const id = await shop.create(parts, { name: 'Batterie', buyPrice: cost, avgCost: cost });
    const found = { partId: id, type: 'initial', qty: 5, unitCost: cost } as const;
    await shop.create(stockMovements, { ...found, occurredAt: shop.now });
    return id;
  });
  return {
    counter,
    partId,
    // The sale takes its piece from the stock in either state. The piece for the repair leaves
    // only if it is `used`, while a `planned` one is merely reserved.
    async take(state: 'used' | 'planned') {
      const added = { caseId, caseItemId: device!.id, parts: [{ partId, qty: 1 }], state };
      await counter.act((tx) => addCaseParts(tx, added));
      const tenders = [{ method: 'card_tpe', amount: 5000 }] as const;
      const sale = someSale({ id: newId(), lines: [{ partId, unitPrice: 5000 }], tenders });
      await counter.act((tx) => recordSale(tx, sale));
    },
    // The id of the delivery is returned because `takeBack` needs it as the batch to undo.
    async receive(unitCost: number) {
      const id = newId();
      await counter.act((tx) => receiveStock(tx, { id, lines: [{ partId, qty: 5, unitCost }] }));
      return id;
    },
    takeBack: (batchId: string) => counter.act((tx) => takeBackDelivery(tx, { partId, batchId })),
    // Lists the costs of the repair's lines first, then those of the sales. Each sale is one piece
    // for 5000, so its cost is 5000 less the margin: a margin of 4100 means 900.
    async charged() {
      const lines = (await counter.all(caseParts)).map(({ buyPrice }) => buyPrice);
      return [...lines, ...(await counter.all(sales)).map(({ margin }) => 5000 - margin!)];
    },
  };
}

it.each([
  ['last_purchase', null],
  ['last_purchase', 900],
  ['weighted_average', null],
  ['weighted_average', 900],
])(
  'charges what a mistyped delivery cost once it was typed anew: by %s, if a piece cost %s before',
  async (method, cost) => {
    const { counter, partId, take, receive, takeBack, charged } = await openDrawer(method, cost);
    // The three rounds cover pieces that left before the mistyped delivery, pieces that left while
    // its price stood, and a piece that was just planned at that price. They make three lines and
    // three sales, hence six costs at the end.
    await take('used');
    const mistyped = await receive(90_000);
    await take('used');
    await take('planned');
    await takeBack(mistyped);
    // Taking the delivery back restores both figures, also to null. A cost that the first pieces
    // had got from the mistyped delivery has to go as well, or 90,000 would live on as their
    // price.
    expect(await counter.read(parts, partId)).toMatchObject({ buyPrice: cost, avgCost: cost });
    counter.pass(1.5 * DAY);
    await receive(900);
    // This costs more, but the first pieces did not.
    await receive(1400);
    expect(await charged()).toEqual([900, 900, 900, 900, 900, 900]);
    // Five sales and uses leave the stock, and the planned piece stays: 5 - 2 + 5 - 2 - 1 - 5 = 0
    // after the delivery is taken back, then 5 + 5 = 10. The average is (5 × 900 + 5 × 1400) / 10
    // = 1150, with no trace of the 90,000.
    expect(await counter.read(parts, partId)).toMatchObject({ qtyCache: 10, avgCost: 1150 });
  },
);

it('knows no more what a piece costs once its only delivery was taken back', async () => {
  const counter = await openCounter();
  const partId = await counter.stock((shop) => shop.create(parts, { name: 'Batterie', buyPrice: null }));
  const id = newId();
  await counter.act((tx) => receiveStock(tx, { id, lines: [{ partId, qty: 5, unitCost: 90_000 }] }));
  expect(await counter.read(parts, partId)).toMatchObject({ buyPrice: 90_000, avgCost: 90_000 });
  await counter.act((tx) => takeBackDelivery(tx, { partId, batchId: id }));
  expect(await counter.read(parts, partId)).toMatchObject({ buyPrice: null, avgCost: null });
});

// The typed cost must come back whether the delivery changed it or happened to cost the same. The
// selling price follows the cost by a margin of half: 900 + 450 = 1350. The average returns to
// null, because no delivery is left that tells it.
it.each([900, 90_000])(
  'goes back to the typed cost, and the price that follows it, once the first delivery for %s was taken back',
  async (unitCost) => {
    const counter = await openCounter();
    const typed = {
      buyPrice: 900,
      avgCost: null,
      priceMode: 'margin',
      marginBp: 5000,
      sellPrice: 1350,
    } as const;
    const partId = await counter.stock((shop) => shop.create(parts, { name: 'Batterie', ...typed }));
    const id = newId();
    await counter.act((tx) => receiveStock(tx, { id, lines: [{ partId, qty: 5, unitCost }] }));
    await counter.act((tx) => takeBackDelivery(tx, { partId, batchId: id }));
    expect(await counter.read(parts, partId)).toMatchObject(typed);
  },
);

it('goes back to the cost that was corrected by hand since the last delivery that stands', async () => {
  const counter = await openCounter();
  const partId = await counter.stock((shop) => shop.create(parts, { name: 'Batterie', buyPrice: null }));
  const receive = async (unitCost: number) => {
    const id = newId();
    // A day between the deliveries gives them clearly different times, which decide whether a
    // typed cost is newer than the last delivery that stands.
    counter.pass(DAY);
    await counter.act((tx) => receiveStock(tx, { id, lines: [{ partId, qty: 5, unitCost }] }));
    return id;
  };
  await receive(700);
  await counter.act((tx) => tx.update(parts, partId, { buyPrice: 800 }));
  // This delivery replaces the 800 that was typed. As the delivery before it said 700, the server
  // keeps the 800, dated like this delivery. The next one replaces 900, which a delivery already
  // tells, so the kept 800 is not overwritten.
  const dearer = await receive(900);
  const mistyped = await receive(90_000);
  const costs = [];
  // Without the mistyped delivery, the last one that stands is that for 900. The kept 800 is not
  // newer than it, so 900 counts. Once that one goes too, the delivery for 700 is the last, and
  // the 800 was typed after it.
  for (const batchId of [mistyped, dearer]) {
    await counter.act((tx) => takeBackDelivery(tx, { partId, batchId }));
    costs.push((await counter.read(parts, partId)).buyPrice);
  }
  expect(costs).toEqual([900, 800]);
});

it('forgets the average of a delivery that is taken back after its price was corrected by hand', async () => {
  const counter = await openCounter();
  const partId = await counter.stock((shop) => shop.create(parts, { name: 'Batterie', buyPrice: null }));
  const id = newId();
  await counter.act((tx) => receiveStock(tx, { id, lines: [{ partId, qty: 5, unitCost: 90_000 }] }));
  await counter.act((tx) => tx.update(parts, partId, { buyPrice: 900 }));
  await counter.act((tx) => takeBackDelivery(tx, { partId, batchId: id }));
  // The price typed by hand stays, but the average came from the delivery and is cleared with it.
  // The movement that takes a delivery back does this whatever has happened to the buying price.
  expect(await counter.read(parts, partId)).toMatchObject({ buyPrice: 900, avgCost: null });
});

it('charges what a part cost, though its delivery is typed anew for another reason when it costs more', async () => {
  const { counter, take, receive, takeBack, charged } = await openDrawer('last_purchase', null);
  await take('used');
  const miscounted = await receive(900);
  counter.pass(14 * DAY);
  // By now 1400 is the price of the last purchase. When the older delivery is taken back and typed
  // anew, the two pieces that left at the start must still be charged 900, not this newer price.
  await receive(1400);
  await takeBack(miscounted);
  await receive(900);
  await receive(1400);
  expect(await charged()).toEqual([900, 900]);
});

it('takes what a repair uses, though two members do something about the same part of it', async () => {
  const { counter, partId, plan } = await openRepair();
  const bench = counter.beside('karim');
  for (let count = 0; count < 2; count++) await plan();
  await counter.device.sync('good');
  await bench.device.sync('good');

  // Both lines hold 2 pieces of the same part, so it does not matter which of them comes first.
  const [usedTwice, usedAndRemoved] = await counter.all(caseParts);
  await counter.device.writer.transaction(markCasePartUsed, usedTwice!);
  await counter.device.writer.transaction(markCasePartUsed, usedAndRemoved!);
  await bench.device.writer.transaction(markCasePartUsed, usedTwice!);
  await bench.device.writer.transaction(removeCasePart, usedAndRemoved!);
  // The first device sends its work before the second, so its version counts. It syncs once more
  // at the end to learn what came of the second device's work.
  for (const { device } of [counter, bench, counter]) await device.sync('good');
  // A used part has left the stock, even if another device still took it for a planned one.
  expect(await bench.refusal()).toBe('version_conflict');
  // Two lines of 2 pieces were used: 5 - 4 = 1. Taking the first line twice would give -1, and
  // accepting the second device's removal would give 3.
  expect(await counter.read(parts, partId)).toMatchObject({ qtyCache: 1 });
  expect(await bench.read(parts, partId)).toMatchObject({ qtyCache: 1 });

  // Both devices now remove the same used line, each in another branch. Its 2 pieces come back
  // once, where the first removal to arrive was made: 1 + 2 = 3 in all, 2 of them in the east and
  // none in the centre.
  for (const [{ device }, branchId] of [[counter, 'east'] as const, [bench, 'centre'] as const]) {
    device.branchId = branchId;
    await device.writer.transaction(removeCasePart, usedTwice!);
  }
  for (const { device } of [counter, bench, counter]) await device.sync('good');
  const { qtyCache, branchQtyCache } = await counter.read(parts, partId);
  expect(qtyCache).toBe(3);
  expect(JSON.parse(branchQtyCache)).toMatchObject({ east: 2, centre: 0 });
});

it('puts a part back when its removal is tried again, not when a colleague used it: others were counted since', async () => {
  const { counter, partId, plan } = await openRepair();
  const bench = counter.beside('karim');
  await plan();
  await counter.sync();
  await bench.sync();
  const [line] = await bench.all(caseParts);
  await bench.device.writer.transaction(removeCasePart, line!);
  await counter.act((tx) => markCasePartUsed(tx, line!));
  await bench.sync();
  // The use left 5 - 2 = 3 pieces, and this sets the stock to 1. A typed quantity holds for its
  // own moment: anything dated before it is already contained in the 1.
  await counter.act((tx) => adjustStock(tx, { partId, change: { to: 1 }, reason: 'lost' }));
  const [refused] = await bench.device.refused();
  expect(await bench.device.settle(refused!, 'retry')).toBe(true);
  await counter.sync();
  // The removal that is tried again must be dated after that correction to have an effect: 1 + 2 =
  // 3. Dated at the first attempt, its pieces would be absorbed by the typed quantity and the
  // stock would stay at 1.
  expect(await counter.read(parts, partId)).toMatchObject({ qtyCache: 3 });
});

it('forgets a plan that was dropped before the shop heard of it', async () => {
  const { counter, partId, plan } = await openRepair();
  await plan();
  await counter.device.sync('good');
  const [known] = await counter.all(caseParts);
  const bench = counter.beside('karim');
  await bench.device.sync('good');
  // Changing an unrelated column makes the part differ on the server, so the first device receives
  // the row again during its next sync.
  await bench.act((tx) => tx.update(parts, partId, { location: 'A1' }));
  // The device gets the part with the server's figures.
  await counter.device.sync('good', plan);
  const dropped = (await counter.all(caseParts)).find(({ id }) => id !== known!.id);
  await counter.device.writer.transaction(removeCasePart, dropped!);
  await counter.device.sync('good');
  // The 2 pieces of the first plan remain reserved. The figure from the server did not contain the
  // second plan, so subtracting its pieces from that figure would wrongly give 0.
  expect((await counter.read(parts, partId)).reservedQtyCache).toBe(2);
});

it('reserves nothing for a device that the shop did not take', async () => {
  const { counter, partId, caseId } = await openRepair();
  await counter.device.sync('good');
  const { device, read, refusal } = counter.beside('karim');
  await device.sync('good');
  // The second device adds to the case without syncing, while the first one completes it. The new
  // device in the case therefore comes too late, and the planned part that belongs to it is
  // refused along with it.
  const caseItemId = await device.writer.transaction(addDevice, caseId, { problem: 'Batterie' });
  const planned = { caseId, caseItemId, parts: [{ partId, qty: 2 }], state: 'planned' } as const;
  await device.writer.transaction(addCaseParts, planned);
  for (const status of ['inspected', 'quote_accepted', 'in_progress', 'completed']) {
    await counter.act((tx) => tx.transition(cases, caseId, status));
  }
  for (const each of [device, counter.device, device]) await each.sync('good');
  expect(await refusal()).toBe('sync_dependency_rejected');
  // Both sides must end at 0: the second device has to drop the reservation it made itself, and
  // the first must not receive one.
  for (const reader of [read, counter.read]) {
    expect(await reader(parts, partId)).toMatchObject({ reservedQtyCache: 0 });
  }
});

it('puts back what was tried in a phone that went home as it came, though somebody notices it only then', async () => {
  const { counter, partId, caseId, plan } = await openRepair();
  await plan();
  const [line] = await counter.all(caseParts);
  await counter.device.writer.transaction(markCasePartUsed, line!);
  for (const status of ['inspected', 'quote_refused', 'returned_unrepaired']) {
    await counter.act((tx) => tx.transition(cases, caseId, status));
  }
  // The removal is made a second after the case was closed. It has to be accepted all the same,
  // and the 2 used pieces return: 5 - 2 + 2 = 5.
  counter.pass(1000);
  await counter.device.writer.transaction(removeCasePart, line!);
  await counter.device.sync('good');
  expect(await counter.refusal()).toBeUndefined();
  expect(await counter.read(parts, partId)).toMatchObject({ qtyCache: 5 });
});
