/*
 * Runs the queries for a day's sales against test databases: the filters, the summaries, the
 * totals and the lookup by number. The sales written before the tests are shared and only read
 * afterwards, so a changed amount there shifts the expected values of several tests. A test that
 * needs other rows makes a database of its own.
 */
import { beforeAll, expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import type { PartialRow } from '#core/db/table.ts';
import { parts } from '#core/db/tables/parts.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { users } from '#core/db/tables/users.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { findByNumber } from '#core/shop/find-by-number.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { periodBounds, periodOf } from '#core/time/period.ts';
import { readSales } from './sale-summary.ts';
import { everySale, filteredBy, readSaleTotals, type SaleFilter } from './sales-of-days.ts';

const now = Date.parse('2026-03-01T20:00Z');
const days = { tenantId: 'shop', ...periodBounds(periodOf('today', now)) };
const seller = { seesCosts: true };

let db: Database;

beforeAll(async () => {
  db = testDatabase();
  // All sales get the same time unless the row says otherwise, so "newest first" falls back to the
  // id in descending order: voided, unpaid, split, owing. The margin of 100 each is what the
  // totals add up.
  const sale = (id: string, row: PartialRow<typeof sales>) =>
    someRow(sales, { id, number: `VTE-${id}`, soldAt: now, soldBy: 'nadia', margin: 100, ...row });
  const paid = (id: string, saleId: string, row: PartialRow<typeof payments>) =>
    someRow(payments, { id, saleId, type: 'final', method: 'cash', ...row });
  // The lines belong to `split`. They are written in the opposite order of their createdAt, so the
  // expected text shows that the items are sorted by time and not by insertion.
  const sold = (id: string, row: PartialRow<typeof saleLines>) =>
    someRow(saleLines, { id, saleId: 'split', unitPrice: 600, lineTotal: 600, ...row });
  // `split` is paid in full by 1000 + 500 + 300 = 1800, with its cash spread over two sessions.
  // `owing` lacks 5000 - 4000 = 1000. `tomorrow` is sold at the very end of the period, which no
  // longer belongs to it, so it must not turn up in any result.
  await db.batch([
    someRow(users, { id: 'nadia', name: 'Nadia' }),
    sale('split', { total: 1800, customerName: 'Amélie', customerPhone: '+213555120456' }),
    paid('1', 'split', { amount: 1000, cashSessionId: 'morning' }),
    paid('2', 'split', { amount: 500, cashSessionId: 'evening' }),
    paid('3', 'split', { amount: 300, method: 'card_tpe' }),
    sold('b', { name: 'Câble', qty: 1, createdAt: 2 }),
    sold('a', { name: 'Verre trempé', qty: 2, createdAt: 1 }),
    sale('owing', { total: 5000, soldBy: 'amel' }),
    paid('4', 'owing', { amount: 4000, method: 'cheque' }),
    // The payment of this sale was reversed.
    sale('unpaid', { total: 700 }),
    paid('5', 'unpaid', { amount: 700, isReversed: true }),
    paid('6', 'unpaid', { amount: -700, type: 'reversal', reversedPaymentId: '5' }),
    // The payment of this sale was corrected before it was voided.
    sale('voided', { total: 300, status: 'voided', voidedAt: now + 2 }),
    paid('9', 'voided', { amount: 300, method: 'cheque', isReversed: true }),
    paid('10', 'voided', {
      amount: -300,
      method: 'cheque',
      type: 'reversal',
      reversedPaymentId: '9',
      receivedAt: now + 1,
    }),
    paid('7', 'voided', { amount: 300, isReversed: true }),
    paid('8', 'voided', { amount: -300, type: 'reversal', reversedPaymentId: '7', receivedAt: now + 2 }),
    sale('tomorrow', { soldAt: days.end }),
  ]);
});

it('knows no margin while that of a part sold is not known', async () => {
  // The stored margin of `unknown` equals its total, as if the cable had cost nothing. With
  // neither a buying price nor an average cost for the part, that figure must not be shown.
  const shop = testDatabase();
  await shop.batch([
    someRow(parts, { id: 'cable', buyPrice: null, avgCost: null }),
    someRow(sales, { id: 'known', soldAt: now, total: 500, margin: 100 }),
    someRow(sales, { id: 'unknown', soldAt: now, total: 600, margin: 600 }),
    someRow(saleLines, {
      id: 'line',
      saleId: 'unknown',
      partId: 'cable',
      name: 'Câble',
      qty: 1,
      unitPrice: 600,
      lineTotal: 600,
    }),
  ]);
  const all = filteredBy(days, everySale);
  const margins = (await readSales(shop, seller, all)).map(({ id, margin }) => [id, margin]);
  expect(Object.fromEntries(margins)).toEqual({ known: 100, unknown: null });
  // A single sale of unknown cost makes the margin of the totals null, while the turnover still
  // counts both: 500 + 600 = 1100.
  expect(await readSaleTotals(shop, all, seller)).toMatchObject({ turnover: 1100, margin: null });
});

// The ids are expected in list order. `unpaid` is on credit because its payment and the reversal
// cancel out, and for the same reason cash does not find it. `voided` is found by cash, as that
// payment was only given back with the voiding. The phone number is stored as +213555120456, yet
// the local form of its beginning and its last digits both have to match.
it.each<[Partial<SaleFilter>, string]>([
  [{}, 'voided unpaid split owing'],
  [{ standing: 'voided' }, 'voided'],
  [{ standing: 'onCredit' }, 'unpaid owing'],
  [{ soldBy: 'amel' }, 'owing'],
  [{ methods: new Set(['cash', 'card_tpe']) }, 'voided split'],
  [{ search: ' vte-ow' }, 'owing'],
  [{ search: 'amelie' }, 'split'],
  [{ search: '0555 12' }, 'split'],
  [{ search: '0456' }, 'split'],
])('finds the sales of the day by %j', async (filter, ids) => {
  const found = await readSales(db, seller, filteredBy(days, { ...everySale, ...filter }));
  expect(found.map(({ id }) => id).join(' ')).toBe(ids);
});

it('finds the sale of a scanned receipt, but none of a branch where the member does not work', async () => {
  const shop = testDatabase();
  await shop.run(someRow(sales, { id: 'east', number: 'VTE-000003', branchId: 'east' }));
  // The code is in lower case with Arabic digits and still has to match VTE-000003. The two
  // viewers differ only in their branch.
  const found = (branchId: string) =>
    findByNumber(shop, sales, someViewer({ branchIds: [branchId] }), 'vte-٠٠٠٠٠٣');
  expect(await Promise.all(['east', 'centre'].map(found))).toEqual(['east', undefined]);
});

it('tells what was sold, how it was paid and what is still owed', async () => {
  // Every sale here has a stored margin, so the null expected below comes from seesCosts alone.
  const found = await readSales(db, { seesCosts: false }, filteredBy(days, everySale));
  const [voided, unpaid, split, owing] = found;
  expect(split).toMatchObject({ items: 'Verre trempé ×2, Câble', methods: ['cash', 'card_tpe'], paid: 1800 });
  expect(split).toMatchObject({ soldByName: 'Nadia', margin: null });
  // For `voided`, the cheque and its earlier reversal cancel out and the cash remains, since its
  // reversal came with the voiding: 300 - 300 + 300 = 300. It owes nothing because only completed
  // sales can.
  expect([voided, unpaid, split, owing].map((sale) => [sale!.paid, sale!.owed])).toEqual([
    [300, 0],
    [0, 700],
    [1800, 0],
    [4000, 1000],
  ]);
});

it('adds up what was sold and not taken back', async () => {
  // The count includes the voided sale, but the amounts do not: turnover is 1800 + 5000 + 700 =
  // 7500, margin 3 × 100 and credit 1000 + 700 = 1700. The reversed cash of `unpaid` adds up to 0
  // and leaves no entry.
  expect(await readSaleTotals(db, filteredBy(days, everySale), seller)).toMatchObject({
    count: 4,
    voided: 1,
    turnover: 7500,
    margin: 300,
    byMethod: [
      { method: 'cash', amount: 1500 },
      { method: 'card_tpe', amount: 300 },
      { method: 'cheque', amount: 4000 },
    ],
    cash: [
      { cashSessionId: 'evening', amount: 500 },
      { cashSessionId: 'morning', amount: 1000 },
    ],
    onCredit: 1700,
  });
});
