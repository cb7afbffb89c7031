/*
 * Describes the revenue report: its texts, the rights it needs, its filters, the function that
 * reads the figures and their layout. The layout begins with tiles of totals, then shows the
 * series twice, as a chart of the collected money and as a table that adds the billed amounts.
 * Bars by payment method, technician and category follow. Without payments and billed amounts it
 * returns no sections at all.
 */
import { text } from '#core/l10n/text.ts';
import { report } from '../report/report.ts';
import { bars, chart, type ReportColumn, table, tiles } from '../report/sections.ts';
import { figureTitles, sectionTitles } from '../report/titles.ts';
import { type Revenue, readRevenueReport } from './read-revenue.ts';

/**
 * Both titles come from the shared lists and are joined for each language below, so a change of
 * wording there reaches the chart as well.
 */
const [{ series: overTime }, { collected }] = [sectionTitles, figureTitles];
const collectedOverTime = text(
  `${overTime.fr} · ${collected.fr}`,
  `${overTime.en} · ${collected.en}`,
  `${overTime.ar} · ${collected.ar}`,
);

/**
 * Each value is taken from the whole `Revenue`, which serves as the only row of the tiles.
 */
const totals: readonly ReportColumn<Revenue>[] = [
  { name: 'collected', kind: 'money', value: ({ collected }) => collected, testId: 'revenue-collected' },
  { name: 'billed', kind: 'money', value: ({ billed }) => billed, testId: 'revenue-billed' },
  { name: 'refunds', kind: 'money', value: ({ refunds }) => refunds, testId: 'revenue-refunds' },
  {
    name: 'payments_count',
    kind: 'count',
    value: ({ paymentCount }) => paymentCount,
    testId: 'revenue-payments-count',
  },
];

/**
 * Kept apart from `totals` because the layout adds them only if there is something to tell about
 * sales.
 */
const salesTotals: readonly ReportColumn<Revenue>[] = [
  { name: 'sales_count', kind: 'count', value: ({ sales }) => sales.count, testId: 'revenue-sales-count' },
  { name: 'sales_billed', kind: 'money', value: ({ sales }) => sales.billed, testId: 'revenue-sales-billed' },
  {
    name: 'sales_collected',
    kind: 'money',
    value: ({ sales }) => sales.collected,
    testId: 'revenue-sales-collected',
  },
];

/**
 * Shown when the figures side by side cover different selections, such as 20000 collected in all
 * beside 17500 billed by one technician.
 */
const whatFiltersLimit = text(
  "Technicien et catégorie ne limitent que le facturé, le mode de paiement ne limite que l'encaissé.",
  'Technician and category only limit what was billed, the payment method only what was collected.',
  'التقني والفئة يحدّان المفوتر فقط، وطريقة الدفع تحدّ المحصَّل فقط.',
);

type Point = Revenue['series'][number];

export const revenueReport = report({
  title: text("Chiffre d'affaires", 'Revenue', 'رقم الأعمال'),
  description: text(
    'Encaissé, facturé et remboursements, par mode de paiement, technicien et catégorie.',
    'Collected, billed and refunds, by payment method, technician and category.',
    'المحصَّل والمفوتر والمبالغ المستردة، حسب طريقة الدفع والتقني والفئة.',
  ),
  needs: ['reports.view', 'reports.financial'],
  filters: ['period', 'branchId', 'technicianId', 'categoryId', 'method'],
  read: readRevenueReport,
  layout(revenue) {
    const { paymentCount, billed, sales, grain, series, byMethod, byTechnician, byCategory } = revenue;
    // The number of payments is tested and not their sum: a payment and an equal refund come to 0,
    // but must still be shown.
    if (paymentCount === 0 && billed === 0) return [];
    // Money can arrive for a sale of an earlier period, or be paid back, so `collected` may be
    // positive or negative while the count is 0.
    const hasSales = sales.count > 0 || sales.collected !== 0;
    // Built inside the layout because its kind depends on the grain. Weeks are shown by a day,
    // just like single days.
    const from: ReportColumn<Point> = {
      name: 'bucket',
      kind: grain === 'month' ? 'month' : 'day',
      value: (point) => point.from,
    };
    const collected: ReportColumn<Point> = {
      name: 'collected',
      kind: 'money',
      value: (point) => point.collected,
      main: true,
    };
    // The name `billed` is already taken by the total of the period.
    const billedThen: ReportColumn<Point> = { name: 'billed', kind: 'money', value: (point) => point.billed };
    return [
      tiles(revenue, hasSales ? [...totals, ...salesTotals] : totals, {
        note: revenue.isLimitedInPart ? whatFiltersLimit : undefined,
      }),
      chart(series, [from, collected], { title: collectedOverTime, testId: 'revenue-series' }),
      table(series, [from, collected, billedThen], {
        name: 'series',
        folded: true,
        // This `from` is the day of the row and hides the column of the same name.
        rowId: ({ from }) => `revenue-point-${from}`,
        testId: 'revenue-series-table',
      }),
      bars(
        byMethod,
        [
          { name: 'method', kind: 'text', value: ({ name }) => name },
          { name: 'amount', kind: 'money', value: ({ amount }) => amount },
        ],
        { name: 'by_method', testId: 'revenue-by-method' },
      ),
      bars(
        byTechnician,
        [
          { name: 'technician', kind: 'technician', value: ({ name }) => name },
          { name: 'billed', kind: 'money', value: ({ amount }) => amount },
        ],
        { name: 'by_technician', testId: 'revenue-by-technician' },
      ),
      bars(
        byCategory,
        [
          { name: 'category', kind: 'category', value: ({ name }) => name },
          { name: 'billed', kind: 'money', value: ({ amount }) => amount },
        ],
        { name: 'by_category', testId: 'revenue-by-category' },
      ),
    ];
  },
});
