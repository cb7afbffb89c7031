/*
 * Runs corrections, deliveries and the taking back of a delivery through a sync writer, then
 * compares the part's row with the movements recorded for it. Before each test a new database,
 * writer and clock are set up, with the member working in the branch `centre` at time 9. Parts
 * have to be added first, since the operations throw for a part that does not exist.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import { sql } from '#core/db/sql.ts';
import type { PartialRow } from '#core/db/table.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { someRow } from '#core/db/test-database.ts';
import { ChangedMeanwhile } from '#core/seen/changed-meanwhile.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { writeState } from '#core/sync/sync-state.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { readPartMovements } from '../history/part-movements.ts';
import { readPartStatistics } from '../history/read-part-statistics.ts';
import { adjustStock } from './adjust-stock.ts';
import { PartNotStocked, requirePart } from './move-stock.ts';
import { DeliveryRecorded, receiveStock } from './receive-stock.ts';
import { takeBackDelivery } from './take-back-delivery.ts';

let db: Database;
let writer: SyncWriter;
let time: ReturnType<typeof testWriter>['time'];

beforeEach(() => {
  ({ db, writer, time } = testWriter({ branchId: 'centre', now: 9 }));
});

/**
 * Writes the row directly, so a starting stock has no movement behind it. A test that needs an
 * earlier movement has to insert one.
 */
const add = (id: string, part: PartialRow<typeof parts> = {}) => db.run(someRow(parts, { id, ...part }));
const part = (id: string) => requirePart(db, 'shop', id);
/**
 * Ordered by insertion, because the movements of one transaction share the same time.
 */
const movements = () => db.all(sql`SELECT * FROM ${stockMovements} ORDER BY rowid`, stockMovements);

// The number after the change is the stock before it. Going from -5 to -4 still counts as
// negative, since an adjustment is flagged even when it adds pieces; a delivery would not be.
it.each([
  ['fewer', { by: -2 }, 1, { qty: -2, qtyAfter: -1, wentNegative: true }],
  ['more, but still too few', { by: 1 }, -5, { qty: 1, qtyAfter: -4, wentNegative: true }],
  ['as many as were counted', { to: 7 }, 0, { qty: 7, qtyAfter: 7, wentNegative: false }],
])('corrects the stock: %s', async (_name, change, qtyCache, expected) => {
  // The branch quantities are not valid JSON and are read as empty, so the branch starts at 0 even
  // where the shop has 1. Without an average cost, the movement takes the buying price of 900.
  await add('écran', { qtyCache, branchQtyCache: 'x', buyPrice: 900, avgCost: null });
  await writer.transaction(adjustStock, { partId: 'écran', change, reason: 'lost', note: ' ' });
  expect(await movements()).toMatchObject([
    { type: 'adjustment', reason: 'lost', unitCost: 900, note: null, userId: 'amel', ...expected },
  ]);
  expect(await part('écran')).toMatchObject({
    qtyCache: expected.qtyAfter,
    branchQtyCache: `{"centre":${expected.qty}}`,
    lastMovementAt: 9,
  });
});

it('takes what somebody counts for the stock of their branch', async () => {
  await add('écran', { qtyCache: 8, branchQtyCache: '{"centre":3,"est":5}' });
  // The count of 4 is compared with the 3 in `centre`, not with the 8 of the whole shop. That adds
  // 1 piece and brings the shop to 9; against 8 it would have removed 4.
  await writer.transaction(adjustStock, { partId: 'écran', change: { to: 4 }, reason: 'found' });
  expect(await movements()).toMatchObject([{ qty: 1, qtyAfter: 9 }]);
  expect((await part('écran')).branchQtyCache).toBe('{"centre":4,"est":5}');
});

it('asks again where a colleague took some while somebody counted, unless the books say the same by now', async () => {
  await add('écran', { qtyCache: 6, branchQtyCache: '{"centre":4,"est":2}' });
  // The screen showed 5, but the branch has 4 by now. A count of 3 is therefore refused, while a
  // count of 4 agrees with the stock, passes the check and leaves nothing to move.
  const count = (to: number) =>
    writer.transaction(adjustStock, { partId: 'écran', change: { to }, reason: 'lost', seen: { stock: 5 } });
  await expect(count(3)).rejects.toThrow(ChangedMeanwhile);
  await count(4);
  expect(await movements()).toEqual([]);
});

it('takes a delivery in: stock, average cost, and the prices that follow from it', async () => {
  await add('écran', { qtyCache: 4, avgCost: 1000, buyPrice: 1000, sellPrice: 5000 });
  await add('batterie', { qtyCache: -3, avgCost: 800, buyPrice: null, priceMode: 'margin', marginBp: 2500 });
  // `batterie` comes in two lines, and the second must build on the result of the first: -3 + 1 =
  // -2, then -2 + 4 = 2. Its own reference `B-2` goes before that of the delivery, `F-1`.
  const lines = [
    { partId: 'écran', qty: 6, unitCost: 1300 },
    { partId: 'batterie', qty: 1, unitCost: 1234, reference: 'B-2' },
    { partId: 'batterie', qty: 4, unitCost: 1234 },
  ];
  const changes = await writer.transaction(receiveStock, { lines, supplierId: 'sonatel', reference: 'F-1' });
  // `batterie` is reported once, because its second line finds the buying price at 1234 already.
  expect(changes).toEqual([
    { name: 'écran', before: 1000, after: 1300 },
    { name: 'batterie', before: null, after: 1234 },
  ]);
  // The average is (4 × 1000 + 6 × 1300) / 10 = 1180. The selling price stays at 5000, as this
  // part is not priced by margin.
  expect(await part('écran')).toMatchObject({ qtyCache: 10, avgCost: 1180, buyPrice: 1300, sellPrice: 5000 });
  // The negative stock has no weight in the average, which is therefore 1234. The margin gives
  // 1234 × 1.25 = 1542.5, rounded to 1543.
  expect(await part('batterie')).toMatchObject({
    qtyCache: 2,
    avgCost: 1234,
    buyPrice: 1234,
    sellPrice: 1543,
  });
  const [first, second, third] = await movements();
  expect([first, second, third]).toMatchObject([
    { qtyAfter: 10, documentRef: 'F-1', supplierId: 'sonatel' },
    { qtyAfter: -2, documentRef: 'B-2', wentNegative: false },
    { qtyAfter: 2, documentRef: 'F-1' },
  ]);
  // All lines of a delivery share one batch id, by which it is found again when it is saved twice
  // or taken back.
  expect(new Set([first?.batchId, second?.batchId, third?.batchId]).size).toBe(1);
});

it('records a delivery once, and says so to somebody who has changed it since', async () => {
  await add('écran', { isActive: false });
  const deliver = (qty: number) =>
    writer.transaction(receiveStock, { id: 'delivery', lines: [{ partId: 'écran', qty, unitCost: 900 }] });
  // The same id and lines a second time add nothing, so the stock ends at 10, not 20. Other lines
  // under that id throw, and the first version stays.
  await deliver(10);
  expect(await deliver(10)).toEqual([]);
  await expect(deliver(12)).rejects.toThrow(DeliveryRecorded);
  // What is delivered is sold again.
  expect(await part('écran')).toMatchObject({ qtyCache: 10, isActive: true });
});

// The earlier pieces came either as a purchase or as initial stock. Both bring the buying price
// back to 700, but only the purchase gives the statistics an average buying price.
it.each([
  ['a delivery', 'purchase', 'right', 700],
  ['the stock that it began with', 'initial', null, undefined],
] as const)('takes back a mistyped delivery where it lies, and goes by the price of %s', async (...given) => {
  const [, type, batchId, averageBuyPrice] = given;
  await add('écran', { qtyCache: 5, buyPrice: 700, priceMode: 'margin', marginBp: 10_000 });
  const first = { id: 'first', partId: 'écran', type, batchId, qty: 5, unitCost: 700, occurredAt: 1 };
  await db.run(someRow(stockMovements, first));
  const lines = [{ partId: 'écran', qty: 5, unitCost: 7000 }];
  await writer.transaction(receiveStock, { id: 'wrong', lines });
  // Otherwise the taking back would happen at the same moment as the delivery.
  time.now++;
  const takeBack = { partId: 'écran', batchId: 'wrong' };
  // Pressed twice, it must take the 5 pieces out once: the stock goes from 10 back to 5, not to 0,
  // and a single movement of -5 is listed.
  for (let press = 0; press < 2; press++) await writer.transaction(takeBackDelivery, takeBack);
  expect(await part('écran')).toMatchObject({ qtyCache: 5, buyPrice: 700, sellPrice: 1400 });
  const viewer = someViewer({ userId: 'amel' });
  const { rows } = await readPartMovements(db, viewer, { partId: 'écran', limit: 9 });
  // Newest first: the taking back, the mistyped delivery, then the earlier pieces. Once taken
  // back, the mistyped delivery no longer has a standing delivery id.
  expect(rows.map(({ qty, takesBack, standingDeliveryId }) => [qty, takesBack, standingDeliveryId])).toEqual([
    [-5, true, null],
    [5, false, null],
    [5, false, batchId],
  ]);
  const statistics = await readPartStatistics(db, viewer, 'écran', { today: '1970-01-05' });
  expect(statistics.averageBuyPrice).toBe(averageBuyPrice);
});

it('leaves the prices alone when pieces come for free', async () => {
  await add('étui', {
    qtyCache: 1,
    avgCost: 1000,
    buyPrice: 1000,
    priceMode: 'margin',
    marginBp: 5000,
    sellPrice: 1500,
  });
  const lines = [{ partId: 'étui', qty: 1, unitCost: 0 }];
  expect(await writer.transaction(receiveStock, { lines })).toEqual([]);
  // Free pieces do lower the average, (1 × 1000 + 1 × 0) / 2 = 500, but leave the buying price and
  // the selling price that follows from it as they were.
  expect(await part('étui')).toMatchObject({ qtyCache: 2, avgCost: 500, buyPrice: 1000, sellPrice: 1500 });
});

it('takes nothing of a delivery with a part that is gone, or not stocked', async () => {
  await add('écran', { qtyCache: 4 });
  await add('service', { trackStock: false });
  const deliver = (partId: string) => {
    // `écran` goes first, so its piece has been added by the time the second part fails. The
    // transaction has to undo that, or the stock would be 5 or more.
    const lines = ['écran', partId].map((id) => ({ partId: id, qty: 1, unitCost: 1 }));
    return writer.transaction(receiveStock, { lines });
  };
  await expect(deliver('service')).rejects.toThrow(PartNotStocked);
  await expect(deliver('autre')).rejects.toThrow(RowMissing);
  expect(await movements()).toEqual([]);
  expect((await part('écran')).qtyCache).toBe(4);
});

it('tells the server nothing of what happens to a sample part', async () => {
  await add('exemple', { qtyCache: 4 });
  // Marks the part as a sample. Its stock still changes on the device, from 4 to 3, but no
  // operation is queued in the outbox.
  await writeState(db, 'onboarding.sample_ids', JSON.stringify({ parts: ['exemple'] }));
  await writer.transaction(adjustStock, { partId: 'exemple', change: { by: -1 }, reason: 'other' });
  expect((await part('exemple')).qtyCache).toBe(3);
  expect(await db.all(sql`SELECT * FROM ${outboxOps}`, outboxOps)).toEqual([]);
});
