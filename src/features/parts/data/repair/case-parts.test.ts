/*
 * Runs the adding, using and removing of repair parts against a test database, through the same
 * transactions as the app. Each test starts with one repair, one device and two parts, and then
 * compares three things: the lines of the repair, the movements of the stock, and the quantity
 * kept on the part. These must agree after every step, also when a step is repeated, fails halfway
 * or comes after the repair is over.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { PartialRow } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { someRow } from '#core/db/test-database.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { requirePart } from '../stock/move-stock.ts';
import { type AddedPart, addCaseParts, PartPriceRequired } from './add-case-parts.ts';
import { markCasePartUsed, removeCasePart } from './change-case-part.ts';

const caseId = 'case';
/**
 * Must equal the `now` given to testWriter below, since usedAt is taken from the time of the
 * transaction.
 */
const now = 9;

let db: Database;
let writer: SyncWriter;

// The screen has a fixed price and one piece in stock, set on the row itself, so the list of
// movements starts empty. Its two costs differ to show which one a line takes: 4000, not the
// average of 5000. The glue is its opposite: an open price, and no stock that is tracked.
beforeEach(async () => {
  ({ db, writer } = testWriter({ branchId: 'centre', now: 9 }));
  await add('écran', { qtyCache: 1, buyPrice: 4000, avgCost: 5000, sellPrice: 8920 });
  await add('colle', { trackStock: false, priceMode: 'open', buyPrice: 100 });
  await db.run(someRow(cases, { id: caseId, customerId: 'amel' }));
  const device = { id: 'device', caseId, caseCycleId: 'cycle', itemIndex: 1, labelCode: 'MNT-1-1' };
  await db.run(someRow(caseItems, { ...device, reportedProblem: 'Écran', cycle: 1 }));
});

/**
 * Stands below the hook that calls it, which works because the hook runs only after the whole
 * module is evaluated.
 */
const add = (id: string, part: PartialRow<typeof parts>) => db.run(someRow(parts, { id, ...part }));
const put = (state: 'planned' | 'used', ...added: AddedPart[]) =>
  writer.transaction(addCaseParts, { caseId, caseItemId: 'device', parts: added, state });
const stock = async () => (await requirePart(db, 'shop', 'écran')).qtyCache;
const movements = () => db.all(sql`SELECT * FROM ${stockMovements} ORDER BY rowid`, stockMovements);
/**
 * The order of rowid is that of insertion, so the lines come back as they were given to `put`.
 * Removed ones are left out.
 */
const lines = () =>
  db.all(sql`SELECT * FROM ${caseParts} WHERE deleted_at IS NULL ORDER BY rowid`, caseParts);

it('takes used parts out of the stock, even more than there are, and puts them on the bill at the price on their label', async () => {
  await put('used', { partId: 'écran', qty: 2, sellPrice: 1 }, { partId: 'colle', qty: 1, sellPrice: 0 });
  const [screen, glue] = await lines();
  // The typed price of 1 is ignored because the screen has a fixed one: 8920 becomes 9000, times 2
  // is 18_000. For the glue the typed 0 counts, as only a missing price is refused.
  expect([screen, glue]).toMatchObject([
    { state: 'used', usedAt: now, buyPrice: 4000, sellPrice: 9000, lineTotal: 18_000 },
    { buyPrice: 100, lineTotal: 0 },
  ]);
  // One movement for two parts, as the glue has no tracked stock. 1 - 2 leaves -1.
  expect(await movements()).toMatchObject([
    { type: 'case_use', qty: -2, qtyAfter: -1, wentNegative: true, casePartId: screen?.id, caseId },
  ]);
  const device = await db.first(sql`SELECT * FROM ${caseItems}`, caseItems);
  expect(device?.actualPrice).toBe(18_000);
});

it('adds all parts or none', async () => {
  // The screen comes first on purpose: its line and its movement are written before the glue fails
  // for want of a price, so the empty lists prove that they were rolled back.
  const adding = put('used', { partId: 'écran', qty: 1 }, { partId: 'colle', qty: 1 });
  await expect(adding).rejects.toThrow(PartPriceRequired);
  expect([await lines(), await movements(), await stock()]).toEqual([[], [], 1]);
});

it('takes a planned part once, however often it is marked as used, and puts it back when it is removed', async () => {
  await put('planned', { partId: 'écran', qty: 1 });
  expect(await stock()).toBe(1);
  const [line] = await lines();
  await writer.transaction(markCasePartUsed, line!);
  // `line` still says planned here. The second call does nothing because the state is read again
  // from the database, not taken from the argument.
  await writer.transaction(markCasePartUsed, line!);
  expect(await stock()).toBe(0);
  await writer.transaction(removeCasePart, line!);
  expect(await stock()).toBe(1);
  expect((await movements()).map(({ type, qty }) => [type, qty])).toEqual([
    ['case_use', -1],
    ['case_return', 1],
  ]);
});

it('keeps planned pieces from others until they are used, also before the server hears of them', async () => {
  const reserved = async () => (await requirePart(db, 'shop', 'écran')).reservedQtyCache;
  await put('planned', { partId: 'écran', qty: 1 });
  // Planning moves no stock, it only reserves the piece. Using it must lower both numbers, or the
  // piece would be missing twice.
  expect([await stock(), await reserved()]).toEqual([1, 1]);
  await writer.transaction(markCasePartUsed, (await lines())[0]!);
  expect([await stock(), await reserved()]).toEqual([0, 0]);
});

it('only forgets a planned part that is removed', async () => {
  await put('planned', { partId: 'écran', qty: 1 });
  // A return movement here would raise the stock to 2, though the piece never left it.
  await writer.transaction(removeCasePart, (await lines())[0]!);
  expect([await lines(), await movements()]).toEqual([[], []]);
});

it.each(['delivered', 'returned_unrepaired', 'cancelled'])(
  'corrects the parts of a repair that is %s, in its stock but not in its bill',
  async (status) => {
    await put('used', { partId: 'écran', qty: 5 });
    await db.run(sql`UPDATE ${cases} SET status = ${status}, billed_total = 9000`);
    const bill = JSON.stringify({ terms: {}, extras: { fees: 0, discount: 0, rounding: 0, feeLines: [] } });
    const over = { caseId, number: 1, openedAt: 1, closedAt: 2, billedTotal: 9000, bill };
    await db.run(someRow(caseCycles, { id: 'cycle', ...over }));
    // The stock goes from 1 to -4 with the five pieces, back to 1 with their removal, and to 0
    // with the one added after.
    await writer.transaction(removeCasePart, (await lines())[0]!);
    await put('used', { partId: 'écran', qty: 1 });
    expect(await stock()).toBe(0);
    const repair = await db.first(sql`SELECT * FROM ${cases}`, cases);
    expect(repair).toMatchObject({ billedTotal: 9000 });
  },
);
