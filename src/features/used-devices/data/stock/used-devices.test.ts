/*
 * Exercises the used-device queries against a real test database that is refilled before each test
 * with four devices: one in stock, one sold, one written off and one deleted. Most tests run a
 * query as a manager and again as a cashier who sees neither costs nor sellers, and compare the
 * two answers. Tests that need more, such as a second branch, sale lines or an open repair, add
 * those rows themselves, so the expected lists and totals depend on the shared rows as well as on
 * what the test adds.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { PartialRow } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { Container } from '#core/providers/index.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { periodOf } from '#core/time/period.ts';
import { findByImei } from '../buying/imei-findings.ts';
import { findDeviceByCode } from './for-sale.ts';
import { readStockFigures } from './stock-figures.ts';
import { formatImei, listUsedDevices } from './used-device.ts';
import {
  filteredBy,
  type UsedDeviceFilter,
  usedDeviceList,
  usedDevicesVisitProvider,
} from './used-device-list.ts';

/**
 * Fixed in the middle of a month, so that "this month" holds the devices bought `now` and leaves
 * out the one bought in February.
 */
const now = Date.parse('2026-03-10T10:00Z');
const lastMonth = Date.parse('2026-02-10T10:00Z');
const manager = someViewer();
const cashier = someViewer({ seesCosts: false, seesSellers: false });

let db: Database;
/**
 * The reference doubles as the id, so tests can point at a row by its reference. `device` is
 * spread last and can therefore override the defaults, such as the purchase date.
 */
const add = (reference: string, device: PartialRow<typeof usedDevices>) =>
  db.run(someRow(usedDevices, { id: reference, reference, purchasePrice: 100, purchasedAt: now, ...device }));

beforeEach(async () => {
  db = testDatabase();
  const omar = { sellerName: 'Omar', sellerIdNumber: '109 876 543' };
  await add('OCC-1', {
    ...omar,
    brand: 'Samsung',
    model: 'A52',
    color: 'Noir',
    serialImei: '356938035643809',
    askingPrice: 150,
  });
  // The percent sign in the model is there for the search '0%'. Read as a wildcard it would also
  // match the zeros in the serial number of OCC-1, but the test expects OCC-2 alone. `saleLineId`
  // names the line that the stock figures test inserts later.
  await add('OCC-2', {
    brand: 'Apple',
    model: 'XR 100%',
    status: 'sold',
    soldAt: now,
    saleLineId: 'standing',
  });
  await add('OCC-3', { model: 'Vieux', purchasedAt: lastMonth, status: 'written_off' });
  // A deletion time is enough to hide the row: OCC-4 appears in none of the expected lists or
  // counts.
  await add('OCC-4', { deletedAt: 5 });
});

// OCC-1 and OCC-2 were bought at the same moment, so the id decides and OCC-2 comes first. The
// search '35 693803' still finds 356938035643809, although the stored number has no space. 'omar'
// is the one case where the two columns differ, since an answer for the cashier would give the
// seller away.
it.each<[Partial<UsedDeviceFilter>, string, string]>([
  [{}, 'OCC-2, OCC-1, OCC-3', 'OCC-2, OCC-1, OCC-3'],
  [{ search: ' samsung a52 ' }, 'OCC-1', 'OCC-1'],
  [{ search: 'a52 noir' }, 'OCC-1', 'OCC-1'],
  [{ search: '35 693803' }, 'OCC-1', 'OCC-1'],
  [{ search: '0%' }, 'OCC-2', 'OCC-2'],
  [{ search: 'omar' }, 'OCC-1', ''],
  [{ status: 'sold' }, 'OCC-2', 'OCC-2'],
  [{ purchased: periodOf('thisMonth', now) }, 'OCC-2, OCC-1', 'OCC-2, OCC-1'],
])('lists devices by %j, and none by their sellers to who may not know them', async (filter, all, few) => {
  const listed = async (viewer = manager) =>
    (await listUsedDevices(db, filteredBy(viewer, filter, now), 50, viewer)).map(
      ({ reference }) => reference,
    );
  expect([(await listed()).join(', '), (await listed(cashier)).join(', ')]).toEqual([all, few]);
});

it('shows who works in one branch what was bought there', async () => {
  const inOran = someViewer({ branchIds: ['oran'] });
  await add('OCC-5', { branchId: 'oran' });
  // Fills in the branch just where it is missing, so OCC-5 stays in 'oran' and the shared devices
  // end up elsewhere.
  await db.run(sql`UPDATE ${usedDevices} SET branch_id = 'alger' WHERE branch_id IS NULL`);
  const listed = await listUsedDevices(db, filteredBy(inOran, {}, now), 50, inOran);
  expect(listed.map(({ reference }) => reference)).toEqual(['OCC-5']);
  // Sold is 0 here because OCC-2, the sold one, now belongs to the other branch.
  expect(await readStockFigures(db, inOran, '2026-03-10')).toMatchObject({ inStock: 1, bought: 1, sold: 0 });
});

it('sells the phone that is there, even if the same purchase was entered again and taken back', async () => {
  // Bought one millisecond after OCC-1, so a lookup that went by the latest purchase alone would
  // wrongly pick this returned device.
  await add('OCC-5', { serialImei: '356938035643809', purchasedAt: now + 1, status: 'returned_to_seller' });
  const scanned = async () => (await findDeviceByCode(db, cashier, '356938035643809'))?.reference;
  expect(await scanned()).toBe('OCC-1');
  // With the same status on both devices, the later purchase wins, which is OCC-5.
  await db.run(sql`UPDATE ${usedDevices} SET status = 'sold'`);
  expect(await scanned()).toBe('OCC-5');
});

it('tells nobody the whole number of a seller, and others than managers nothing of them', async () => {
  const where = filteredBy(manager, { search: 'A52' }, now);
  const [known] = await listUsedDevices(db, where, 1, manager);
  // '109 876 543' loses its spaces and keeps its last four characters, '6543'.
  expect(known).toMatchObject({ purchasePrice: 100, seller: { sellerName: 'Omar', idNumberEnd: '6543' } });
  const [unknown] = await listUsedDevices(db, where, 1, cashier);
  expect(unknown).toMatchObject({ purchasePrice: null, seller: undefined });
  // Searches the whole serialised answer, so the middle of the number may not slip out under
  // another key either.
  expect(JSON.stringify([known, unknown])).not.toContain('876');
});

it('counts the stock, and what the devices sold this month brought in the end', async () => {
  // Sale `a` of this device was voided. Sale `b` sells it for half of 260, with a discount of 20.
  const line = { usedDeviceId: 'OCC-2', unitPrice: 1, qty: 1 };
  // The device points at the line 'standing', so the 900 of the voided line must not count. The
  // margin is 130, less half of the discount of 20, less the purchase price of 100: 130 - 10 - 100
  // = 20.
  await db.batch([
    someRow(saleLines, { ...line, id: 'voided', saleId: 'a', lineTotal: 900 }),
    someRow(saleLines, { ...line, id: 'standing', saleId: 'b', lineTotal: 130 }),
    someRow(sales, { id: 'b', subtotal: 260, discountAmount: 20, total: 240 }),
  ]);
  // In stock is OCC-1 with its asking price of 150. Bought counts OCC-1 and OCC-2, as OCC-3 dates
  // from last month.
  const figures = { inStock: 1, asked: 150, reserved: 0, seized: 0, bought: 2, sold: 1 };
  expect(await readStockFigures(db, manager, '2026-03-10')).toEqual({
    ...figures,
    costs: { inStock: 100, bought: 200, margin: 20 },
  });
  expect(await readStockFigures(db, cashier, '2026-03-10')).toEqual({ ...figures, costs: undefined });
});

it('knows a device again that was bought before, or is being repaired for somebody', async () => {
  // Typed with a dash and spaces, yet it has to match the plain digits that are stored.
  const imei = '35-693803 564380 9';
  expect(await findByImei(db, manager, imei)).toMatchObject({
    lastPurchase: { reference: 'OCC-1' },
    openRepair: undefined,
  });
  await db.batch([
    someRow(cases, { id: 'c', reference: 'MNT-1', status: 'in_progress' }),
    someRow(caseItems, { id: 'i', caseId: 'c', itemIndex: 1, serialImei: '356938035643809' }),
  ]);
  expect(await findByImei(db, manager, imei)).toMatchObject({ openRepair: 'MNT-1' });
  // Another device of that repair came back. This one stayed with its owner.
  await db.run(sql`UPDATE ${cases} SET current_cycle = 2`);
  expect(await findByImei(db, manager, imei)).toMatchObject({ openRepair: undefined });
  // Some people type a line for devices without a number.
  await db.run(sql`UPDATE ${caseItems} SET serial_imei = ''`);
  await db.run(sql`UPDATE ${cases} SET status = 'pending'`);
  // A dash alone leaves no digits to compare, so it must find neither a purchase nor a repair.
  expect(await findByImei(db, manager, '-')).toMatchObject({
    lastPurchase: undefined,
    openRepair: undefined,
  });
});

// Fifteen digits are grouped as 2, 6, 6 and 1, wherever the spaces stood before. 'SN 12' is not
// such a number and keeps its own space.
it.each([
  ['35 6938035643809', '35 693803 564380 9'],
  ['SN 12', 'SN 12'],
  [null, ''],
])('writes the IMEI %s so that it can be compared', (stored, shown) => {
  expect(formatImei(stored)).toBe(shown);
});

it('keeps the status that is listed for as long as the page is open', () => {
  // Set before the container exists, so that whatever it schedules runs when the test says so.
  vi.useFakeTimers();
  const container = new Container();
  const leave = container.subscribe(usedDevicesVisitProvider, () => {});
  container.set(usedDeviceList.filter, (filter) => ({ ...filter, search: 'A54', status: 'sold' as const }));
  // While the subscription stands for an open page, running the timers must not reset the filter.
  vi.runAllTimers();
  expect(container.read(usedDeviceList.filter)).toMatchObject({ search: 'A54', status: 'sold' });
  leave();
  vi.runAllTimers();
  // After leaving, the status is gone but the search text remains.
  expect(container.read(usedDeviceList.filter)).toMatchObject({ search: 'A54', status: undefined });
  vi.useRealTimers();
});
