/*
 * Lays out the debtors from readDebts as tiles with totals, bars by age and a table with a row for
 * each customer. The three sections are computed from the same list, so the bars add up to the
 * total debt. Ages are matched to amounts by their position.
 */
import { sumOf } from '#core/data/group-by.ts';
import { text } from '#core/l10n/text.ts';
import { report } from '../report/report.ts';
import { bars, type ReportColumn, table, tiles } from '../report/sections.ts';
import { type FigureName, figureTitles } from '../report/titles.ts';
import { type Debtor, readDebts } from './read-debts.ts';

const totals: readonly ReportColumn<readonly Debtor[]>[] = [
  {
    name: 'debt',
    kind: 'money',
    value: (debtors) => sumOf(debtors, ({ debt }) => debt),
    owed: true,
    testId: 'debts-total',
  },
  { name: 'customers', kind: 'count', value: (debtors) => debtors.length, testId: 'debts-customers' },
  {
    name: 'in_progress',
    kind: 'money',
    // A sum of 0 becomes undefined, so the tile gets no value instead of a zero. The sum covers
    // the listed debtors, not everyone with a repair in progress.
    value: (debtors) => sumOf(debtors, ({ inProgress }) => inProgress) || undefined,
    testId: 'debts-in-progress',
  },
  {
    name: 'credit',
    kind: 'money',
    // The sign is turned for display: a sum of -700 becomes 700. A sum of 0 becomes undefined here
    // too.
    value: (debtors) => -sumOf(debtors, ({ creditCache }) => creditCache) || undefined,
    testId: 'debts-credit',
  },
];

/**
 * The order must match the places of byAge: 0 for up to 30 days, 1 for up to 60 and 2 for more.
 * Both the table columns and the bars rely on it.
 */
const ages: readonly FigureName[] = ['d0_30', 'd31_60', 'd61_plus'];

const columns: readonly ReportColumn<Debtor>[] = [
  { name: 'customer', kind: 'text', value: ({ name }) => name },
  { name: 'phone', kind: 'phone', value: ({ phone }) => phone },
  ...ages.map(
    (name, place): ReportColumn<Debtor> => ({
      name,
      kind: 'money',
      // An age without debt gives null rather than 0.
      value: ({ byAge }) => byAge[place] || null,
      owed: true,
    }),
  ),
  { name: 'oldest_days', kind: 'count', value: ({ oldestDays }) => oldestDays },
  { name: 'last_payment', kind: 'date', value: ({ lastPaymentAt }) => lastPaymentAt },
  { name: 'pays_late', kind: 'mark', value: ({ paysLate }) => paysLate },
  { name: 'total', kind: 'money', value: ({ debt }) => debt, owed: true, main: true },
];

/**
 * Explains a difference between the figures: readDebts drops customers whose debt is below 1, and
 * amounts for repairs in progress are not part of the debt.
 */
const whatCounts = text(
  'Dette : réparations rendues et ventes à crédit. Les clients qui ne doivent que des réparations en cours ne comptent que sur le tableau de bord.',
  'Debt: returned repairs and sales on credit. Customers who only owe for repairs in progress only count on the dashboard.',
  'الدين: الإصلاحات المسلَّمة والمبيعات بالآجل. من لا يدين إلا بإصلاحات جارية لا يُحتسب إلا في لوحة التحكم.',
);

/**
 * The branch narrows the repairs and sales before they are summed, while minAmount is compared
 * with the resulting debt of each customer.
 */
export const debtsReport = report({
  title: text('Dettes clients', 'Customer debts', 'ديون الزبائن'),
  description: text(
    'Balance âgée 0–30, 31–60 et 61+ jours.',
    'Ageing 0–30, 31–60 and 61+ days.',
    'أعمار الديون: من 0 إلى 30 يومًا، ومن 31 إلى 60 يومًا، و61 يومًا فأكثر.',
  ),
  needs: ['reports.view', 'reports.financial'],
  filters: ['branchId', 'tag', 'minAmount'],
  read: readDebts,
  layout(debtors) {
    // Without debtors the report has no sections at all, not even tiles with zeros.
    if (debtors.length === 0) return [];
    const byAge = ages.map((name, place) => ({
      name: figureTitles[name],
      amount: sumOf(debtors, ({ byAge }) => byAge[place]!),
    }));
    return [
      tiles(debtors, totals, { note: whatCounts }),
      bars(
        byAge,
        [
          { name: 'bucket', kind: 'text', value: ({ name }) => name },
          { name: 'debt', kind: 'money', value: ({ amount }) => amount },
        ],
        { title: figureTitles.bucket, testId: 'debts-buckets' },
      ),
      table(debtors, columns, {
        name: 'customers',
        rowId: ({ id }) => `debt-${id}`,
        testId: 'debts-customers-section',
      }),
    ];
  },
});
