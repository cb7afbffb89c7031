/*
 * Checks the profit figures against a test database that holds one delivered repair. The first
 * test stores the same repair with tax on top of the prices and inside them, and expects equal
 * earnings from the margin report and the technicians' report. The second adds a part and a
 * counter sale, and compares a known buying price with a missing one.
 */
import { expect, it } from 'vitest';
import type { PartialRow } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { parts } from '#core/db/tables/parts.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { users } from '#core/db/tables/users.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { periodOf } from '#core/time/period.ts';
import { someReportViewer } from '../../testing/some-report-viewer.ts';
import { readTechnicians } from '../technicians/read-technicians.ts';
import { readMargin } from './read-margin.ts';

/**
 * Rows are closed and sold at this moment, and `today` is built from it too, so they fall into the
 * period whatever the real date is.
 */
const now = Date.parse('2026-03-09T12:00:00Z');

// Both rows describe one bill of 119,000 with 19,000 tax. On top, the device is stored at 100,000
// and its parts at 60,000. Inside, the same amounts are stored with 19 % added: 60,000 × 1.19 =
// 71,400.
it.each<[string, boolean, number, number]>([
  ['on top of the prices', false, 100_000, 60_000],
  ['in the prices', true, 119_000, 71_400],
])(
  'counts no tax as profit, and pays no commission on it: %s',
  async (_, pricesIncludeTax, billableAmount, partsTotal) => {
    const db = testDatabase();
    // `pricesIncludeTax` is the only term that differs between the cases. The terms are stored as
    // JSON in the bill of the visit.
    const terms = { taxEnabled: true, pricesIncludeTax, defaultTaxRate: 1900, roundTotalTo: 100 };
    await db.run(someRow(users, { id: 'karim', commissionPercent: 10 }));
    await db.run(someRow(cases, { id: 'c', customerId: 'a', technicianId: 'karim', billedTotal: 119_000 }));
    const visit = { id: 'y', caseId: 'c', number: 1, closedAt: now, outcome: 'delivered' } as const;
    await db.run(someRow(caseCycles, { ...visit, bill: JSON.stringify({ terms }) }));
    const device = { caseId: 'c', caseCycleId: 'y', itemIndex: 1, decision: 'accepted' } as const;
    // The parts cost what they were sold for without tax, so they bring no profit and the whole
    // margin is labor.
    const money = { billableAmount, taxRateBp: 1900, taxAmount: 19_000, partsTotal, partsCost: 60_000 };
    const laborPrice = billableAmount - partsTotal;
    await db.run(someRow(caseItems, { id: 'i', ...device, ...money, laborPrice }));
    const viewer = someReportViewer({ now });
    const today = { period: periodOf('today', now) };
    const { total } = await readMargin(db, viewer, today);
    // Without tax, 100,000 was earned: less 60,000 for parts, 40,000 remains. That is 40 %,
    // written as 4,000, since percentages are counted in hundredths of a percent.
    const earned = { partsSales: 60_000, labor: 40_000, margin: 40_000, marginPercent: 4_000 };
    expect(total).toMatchObject({ billed: 119_000, tax: 19_000, ...earned });
    const { technicians } = await readTechnicians(db, viewer, today);
    // The commission is 10 % of 40,000. Taken from labor with tax, 47,600 in the second case, it
    // would be 4,760.
    expect(technicians).toMatchObject([{ labor: 40_000, commission: 4_000 }]);
  },
);

// Known: 5,000 billed less 2,000 for parts and 500 external costs leaves 2,500, or half. Not
// known: labor is still 5,000 − 3,000, as it needs no cost, but whatever depends on the cost is
// null.
it.each<[string, PartialRow<typeof parts>, object, number | null]>([
  [
    'known',
    { buyPrice: 2_000 },
    { partsMargin: 1_000, labor: 2_000, margin: 2_500, marginPercent: 5_000 },
    3_000,
  ],
  [
    'not known yet',
    { buyPrice: null, avgCost: null },
    { partsCost: null, partsMargin: null, labor: 2_000, margin: null, marginPercent: null },
    null,
  ],
])('takes from what was billed what it cost the shop: %s', async (_, part, expected, ofSales) => {
  const db = testDatabase();
  await db.run(someRow(cases, { id: 'c', customerId: 'a', billedTotal: 5_000 }));
  await db.run(someRow(caseCycles, { id: 'y', caseId: 'c', number: 1, closedAt: now, outcome: 'delivered' }));
  const device = { caseId: 'c', caseCycleId: 'y', itemIndex: 1, decision: 'accepted' } as const;
  // The device has a `partsCost` of 2,000 in both cases. The second expects null all the same, so
  // a stored sum must not hide that a part has no price.
  const money = { billableAmount: 5_000, partsTotal: 3_000, partsCost: 2_000, externalCost: 500 };
  await db.run(someRow(caseItems, { id: 'i', ...device, ...money }));
  await db.run(someRow(parts, { id: 'p', ...part }));
  const line = { caseId: 'c', caseItemId: 'i', partId: 'p', sellPrice: 3_000, lineTotal: 3_000 };
  await db.run(someRow(caseParts, { id: 'l', ...line }));
  // The margin of sales is summed from this stored column, not worked out from the part's price.
  // That's why 3,000 is expected although the part costs 2,000.
  await db.run(someRow(sales, { id: 's', soldAt: now, total: 3_000, margin: 3_000 }));
  await db.run(
    someRow(saleLines, { id: 'sl', saleId: 's', partId: 'p', qty: 1, unitPrice: 3_000, lineTotal: 3_000 }),
  );
  const margins = await readMargin(db, someReportViewer({ now }), { period: periodOf('today', now) });
  expect(margins.total).toMatchObject(expected);
  expect(margins.sales?.margin).toBe(ofSales);
});
