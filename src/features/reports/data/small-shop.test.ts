/*
 * Compares the reports with figures that can be worked out by hand for one small shop in February.
 * `figures` loads a report and turns its sections into lines of text, so that whole tables can be
 * written down as strings. All tests share one database, made before the first of them, so they
 * must not write to it; the test that stores a setting makes a shop of its own. Later tests narrow
 * the reports by filters or by what a member may see, and hold revenue against the dashboard.
 */
import { beforeAll, expect, it } from 'vitest';
import { sumOf } from '#core/data/group-by.ts';
import type { Database } from '#core/db/database.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import { someRow } from '#core/db/test-database.ts';
import { withoutSample } from '#core/db/without-sample.ts';
import { at, february, lastYear, now, smallShop } from '../testing/small-shop.ts';
import { someReportViewer } from '../testing/some-report-viewer.ts';
import { readRevenue } from './dashboard/revenue.ts';
import type { ReportFilters } from './report/filters.ts';
import { type ReportId, reports } from './reports.ts';
import { readRevenueReport } from './revenue/read-revenue.ts';
import { readTechnicians } from './technicians/read-technicians.ts';

/**
 * Uses the `now` that comes with the shop, since figures such as the 19 days of waiting depend on
 * it.
 */
const owner = someReportViewer({ now });

let db: Database;

beforeAll(async () => {
  db = await smallShop();
});

/** The sections of a report as lines of text, by the names of their columns. */
async function figures(id: ReportId, chosen: Partial<ReportFilters> = {}, reader = owner) {
  // `chosen` comes last, so a test may replace the period, but gets February if it names none.
  const sections = await reports[id].load(db, reader, { period: february, ...chosen });
  // Sections without rows are dropped, so the expected tables do not mention them. The others
  // become a heading with the names of the columns, followed by one line for each row.
  return sections
    .filter(({ rows }) => rows.length > 0)
    .map(({ name = 'totals', columns, rows }) => [
      `${name}: ${columns.map((column) => column.name).join(' ')}`,
      ...rows.map((row) => row.figures.map(({ value }) => wordOf(value)).join(' ')),
    ]);
}

/**
 * Texts in several languages are represented by their French wording, as in `Écrans`. Null becomes
 * a dash, which keeps an unknown figure apart from 0.
 */
function wordOf(value: unknown): string {
  if (typeof value === 'object' && value !== null && 'fr' in value) return String(value.fr);
  return value === null ? '—' : String(value);
}

// Percentages are in hundredths, rounded to a tenth of a percent: a margin of 13500 on 17500 is
// 77.14 %, written 7710. The average gap is the mean of 2500 and 0, thus 1250; the repair without
// an agreed price has no percentage and does not count. The stock lasts 56 days because the
// missing cable is deducted: 5 - 1 = 4 pieces, at 2 used in 28 days.
it.each<[ReportId, string[][]]>([
  [
    'stock',
    [
      ['totals: parts qty value_cost value_sell consumed sold', '2 5 12500 20000 2 1'],
      // 8 pieces on the first morning, and 5 on the last night.
      ['rotation: average_stock rotation days_of_cover', '6.5 0.31 56'],
      ['by_category: category value_sell', 'Écrans 20000'],
      ['negative: part sku qty', 'Cable — -1'],
      ['most_used: part sku qty qty_sold cost', 'A12 — 2 0 5000'],
      ['low_stock: part sku qty alert_threshold', 'Cable — -1 0', 'A12 — 3 3'],
      ['dead_stock: part sku qty last_movement value_cost', `Old — 2 ${lastYear} 5000`],
    ],
  ],
  [
    'margin',
    [
      [
        'totals: items billed parts_sales parts_cost parts_margin labor external_costs margin margin_percent',
        '3 17500 4000 3500 500 13500 500 13500 7710',
      ],
      [
        'by_category: category items billed parts_sales parts_cost parts_margin labor external_costs margin margin_percent',
        'phone 2 10000 4000 3500 500 6000 0 6500 6500',
        'tablet 1 7500 0 0 0 7500 500 7000 9330',
      ],
      ['sales: sales_count billed cost margin margin_percent', '1 2000 1200 800 4000'],
    ],
  ],
  [
    'uncollected',
    [
      ['totals: cases items balance', '1 1 2000'],
      [
        'items: reference customer phone ready_since days_waiting balance storage_fee last_contact reminders',
        `MNT-waiting Amel +213550000001 ${at('02-10 09:00')} 19 2000 0 — 0`,
      ],
    ],
  ],
  [
    'price-gap',
    [
      [
        'totals: items agreed actual gap avg_gap_percent over_threshold requoted',
        '3 16000 17500 1500 1250 1 1',
      ],
      [
        'by_technician: technician items agreed actual gap avg_gap_percent over_threshold requoted',
        'Karim 2 16000 17500 1500 1250 1 1',
        'Lina 1 0 0 0 — 0 0',
      ],
      [
        'by_category: category items agreed actual gap avg_gap_percent over_threshold requoted',
        'tablet 1 6000 7500 1500 2500 1 1',
        'phone 2 10000 10000 0 0 0 0',
      ],
      [
        'items: reference delivered_on agreed actual gap gap_percent over_threshold',
        `MNT-tablet ${at('02-12 09:00')} 6000 7500 1500 2500 true`,
        `MNT-screen ${at('02-10 10:00')} 10000 10000 0 0 false`,
        `MNT-screen-R1 ${at('02-28 23:30')} 0 0 0 — false`,
      ],
    ],
  ],
  [
    'status-durations',
    [
      [
        'totals: status segments avg median p90',
        // The average of 2, 1 and 3 hours.
        'pending 3 2 2 2.8',
        'quote_accepted 1 22 22 22',
        'waiting_parts 1 48 48 48',
        'in_progress 2 2.5 2.5 2.9',
        'completed 1 43 43 43',
      ],
    ],
  ],
  [
    'technicians',
    [
      [
        'totals: technician delivered items repair_time repair_time_net total_days billed labor commission_rate commission reopen_rate workload',
        // From the 6th at 10:00 until the 8th at 15:00, of which two days were spent waiting for the part.
        'Karim 2 2 53 5 3 17500 13500 1000 1350 5000 0',
        'Lina 1 1 — — 8.6 0 0 — — 0 1',
        '— 0 0 — — — 500 0 — — — 0',
      ],
    ],
  ],
  [
    'refusals-reopens',
    [
      [
        'totals: quote_refusal_rate item_refusal_rate reopen_rate warranty_return_rate not_repairable_rate delivered',
        '3330 2500 3330 3330 0 3',
      ],
      [
        'trend: month quote_refusal_rate item_refusal_rate reopen_rate warranty_return_rate not_repairable_rate delivered',
        ...['03', '04', '05', '06', '07', '08', '09', '10', '11', '12'].map(
          (month) => `2025-${month}-01 — — — — — 0`,
        ),
        '2026-01-01 — 0 — — 0 0',
        '2026-02-01 3330 2500 3330 3330 0 3',
      ],
      [
        'by_technician: technician quote_refusal_rate item_refusal_rate reopen_rate warranty_return_rate not_repairable_rate delivered',
        // The reopening counts for Karim, who had repaired the device, although Lina has it now.
        'Karim 0 0 5000 5000 0 2',
        'Lina — 0 0 0 0 1',
        '— 10000 10000 — — 0 0',
      ],
      [
        'by_category: category quote_refusal_rate item_refusal_rate reopen_rate warranty_return_rate not_repairable_rate delivered',
        'phone 0 0 5000 5000 0 2',
        'tablet 0 0 0 0 0 1',
        'laptop 10000 10000 — — 0 0',
      ],
    ],
  ],
])('tells of a small shop what one works out by hand: %s', async (id, expected) => {
  // Compares everything at once, so the order of sections and rows matters too.
  expect(await figures(id)).toEqual(expected);
});

// Karim's margin is 1000 above that of the whole shop, 14500 instead of 13500, because the repair
// left out is Lina's, which billed nothing but used parts for 1000.
it.each<[ReportId, Partial<ReportFilters>, string]>([
  ['margin', { technicianId: 'karim' }, '2 17500 4000 2500 1500 13500 500 14500 8290'],
  ['margin', { categoryId: 'tablet' }, '1 7500 0 0 0 7500 500 7000 9330'],
  ['margin', { branchId: 'other' }, '0 0 0 0 0 0 0 0 —'],
  ['price-gap', { categoryId: 'phone' }, '2 10000 10000 0 0 0 0'],
  ['technicians', { categoryId: 'tablet' }, 'Karim 1 1 — — 1 7500 7500 1000 750 0 0'],
  ['status-durations', { categoryId: 'laptop' }, 'pending 1 3 3 3'],
  ['refusals-reopens', { technicianId: 'lina' }, '— 0 0 0 0 1'],
  ['uncollected', { minDays: 0 }, '1 1 2000'],
  ['stock', { branchId: 'other' }, '0 0 0 0 0 0'],
])('narrows %s to %j', async (id, chosen, first) => {
  // Looks at the first row of the first section alone. A report without sections gives undefined
  // here, which fails the comparison.
  expect((await figures(id, chosen))[0]?.[1]).toBe(first);
});

it.each<[ReportId, string]>([
  ['margin', '1 0 0 1000 -1000 0 0 -1000 —'],
  ['technicians', 'Lina 1 1 — — 8.6 0 0 — — 0 1'],
  ['uncollected', '1 1 2000'],
])('tells somebody who sees their own repairs of those alone: %s', async (id, first) => {
  // Differs from the owner only in these two fields. `as const` keeps 'own' a literal instead of
  // widening it to `string`.
  const lina = { ...owner, userId: 'lina', seesRepairs: 'own' } as const;
  const [section, ...others] = await figures(id, {}, lina);
  // Compares all rows below the heading, so a second row with somebody else's figures would fail.
  expect(section?.slice(1)).toEqual([first]);
  // Sales belong to no technician, so they must not appear among somebody's own figures.
  expect(others.map(([name]) => name?.split(':')[0])).not.toContain('sales');
});

it('tells no share in the profit to who may not see what parts cost', async () => {
  // A separate shop, because the setting stored below would change the commissions in the other
  // tests.
  const shop = await smallShop();
  const values = JSON.stringify({ 'users.commission_basis': 'profit' });
  await shop.run(someRow(tenantSettings, { id: 'profit', values }));
  // The two calls differ in `seesCosts` alone. Whoever knows the billed amount and the rate could
  // work out the cost of parts from a share in the profit, so the commission has to be absent
  // without that right.
  const commissionOf = async (seesCosts: boolean) =>
    (await readTechnicians(withoutSample(shop), { ...owner, seesCosts }, { period: february })).technicians[0]
      ?.commission;
  // A tenth of 17500 less 2500 for parts.
  expect([await commissionOf(true), await commissionOf(false)]).toEqual([1500, undefined]);
});

it('tells what came in and what was billed, day by day', async () => {
  const all = await figures('revenue');
  // Keyed by the word before the colon of each heading, so the checks below do not depend on the
  // order of the sections.
  const sections = new Map(all.map((section) => [section[0]!.split(':')[0], section.slice(1)]));
  // A corrected payment, a refund of 5, and a voided sale.
  expect(all[0]?.[1]).toBe('20000 20000 500 9 1 2000 2000');
  expect(sections.get('by_method')).toEqual(['Espèces 20000']);
  // Technicians and categories cover repairs alone: 17500 + 500 and 10000 + 7500 + 500 both make
  // 18000, and the sale of 2000 brings the billed total to 20000.
  expect(sections.get('by_technician')).toEqual(['Karim 17500', '— 500', 'Lina 0']);
  expect(sections.get('by_category')).toEqual(['phone 10000', 'tablet 7500', 'laptop 500']);
  const days = sections.get('series')!;
  // 28 rows show that days without money are kept. Counting starts at 0, so index 9 is the 10th.
  expect([days.length, days.at(9), days.at(-1)]).toEqual([
    28,
    '2026-02-10 18000 10000',
    '2026-02-28 2000 2000',
  ]);

  // Four figures instead of seven are expected for her, as the tiles on sales are left out.
  const lina = { ...owner, userId: 'lina', seesRepairs: 'own' } as const;
  // Lina has the repair now, but the billed amount was for Karim's work.
  expect((await figures('revenue', {}, lina))[0]?.[1]).toBe('10000 0 0 3');
  // Billed loses the 500 without a technician and the 2000 of the sale, while everything collected
  // stays, including the 2000 for sales.
  expect((await figures('revenue', { technicianId: 'karim' }))[0]?.[1]).toBe('20000 17500 500 9 0 0 2000');
});

it('comes to the same as the dashboard', async () => {
  const days = await readRevenue(withoutSample(db), owner, february);
  // This is the margin on repairs from the margin report; the 800 earned on the sale are not part
  // of it.
  expect(sumOf(days, ({ margin }) => margin ?? 0)).toBe(13_500);
  const revenue = await readRevenueReport(withoutSample(db), owner, { period: february });
  expect([revenue.collected, revenue.billed, revenue.refunds]).toEqual([20_000, 20_000, 500]);
  // The dashboard gives one entry a day, so its days have to add up to the single total of the
  // report.
  expect(sumOf(days, ({ collected }) => collected)).toBe(revenue.collected);
});
