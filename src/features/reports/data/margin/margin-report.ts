/*
 * Declares the report on the profit of repairs and counter sales. The result of `readMargin` goes
 * to `layout`, which turns it into tiles for the total, a table by category and, if sales were
 * read, tiles for those. The column lists link the two: each entry picks one figure from a result
 * and tells how it is written. Null margins pass through as they are, and a note then explains the
 * dash.
 */
import { text } from '#core/l10n/text.ts';
import { report } from '../report/report.ts';
import { type ReportColumn, table, tiles } from '../report/sections.ts';
import { type Margin, type Margins, readMargin, type SalesMargin } from './read-margin.ts';

/**
 * Shared by the tiles of the total and the table by category, so a column added here appears in
 * both. The table marks its bars by the name `margin`, which has to stay the same in both places.
 */
const columns: readonly ReportColumn<Margin>[] = [
  { name: 'items', kind: 'count', value: ({ items }) => items },
  { name: 'billed', kind: 'money', value: ({ billed }) => billed },
  { name: 'tax', kind: 'money', value: ({ tax }) => tax },
  { name: 'parts_sales', kind: 'money', value: ({ partsSales }) => partsSales },
  { name: 'parts_cost', kind: 'money', value: ({ partsCost }) => partsCost },
  { name: 'parts_margin', kind: 'money', value: ({ partsMargin }) => partsMargin },
  { name: 'labor', kind: 'money', value: ({ labor }) => labor },
  { name: 'external_costs', kind: 'money', value: ({ externalCosts }) => externalCosts },
  { name: 'margin', kind: 'money', value: ({ margin }) => margin, main: true },
  { name: 'margin_percent', kind: 'percent', value: ({ marginPercent }) => marginPercent },
];

const categoryColumns: readonly ReportColumn<Margins['byCategory'][number]>[] = [
  { name: 'category', kind: 'category', value: ({ name }) => name },
  ...columns,
];

/**
 * A sale has no split into parts and labor. Its percentage is a share of `billed`, while that of
 * repairs is a share of what was earned without tax.
 */
const salesColumns: readonly ReportColumn<SalesMargin>[] = [
  { name: 'sales_count', kind: 'count', value: ({ count }) => count },
  { name: 'billed', kind: 'money', value: ({ billed }) => billed },
  { name: 'cost', kind: 'money', value: ({ cost }) => cost },
  { name: 'margin', kind: 'money', value: ({ margin }) => margin },
  { name: 'margin_percent', kind: 'percent', value: ({ marginPercent }) => marginPercent },
];

/**
 * A single unknown cost is enough: the margin becomes null instead of looking higher than it is.
 */
const lacksCosts = text(
  "Un tiret remplace la marge tant qu'une pièce utilisée ou vendue n'a pas de prix d'achat.",
  'A dash stands for the margin while a part that was used or sold has no buying price.',
  'تحلّ شرطة محل الهامش ما دامت قطعة مستعملة أو مباعة دون سعر شراء.',
);

/** The technicians' report counts the prices of their work alone. */
const whatIsLabor = text(
  "Main d'œuvre : tout ce qui est facturé hors pièces, frais compris, remises déduites.",
  'Labor: everything billed except parts, with fees, less discounts.',
  'اليد العاملة: كل ما فُوتر عدا القطع، بما فيه الرسوم، بعد طرح التخفيضات.',
);

export const marginReport = report({
  title: text("Marge main d'œuvre / pièces", 'Margin: labor vs parts', 'الهامش: اليد العاملة / القطع'),
  description: text(
    'Marge des réparations livrées, par catégorie.',
    'Margin of delivered repairs, by category.',
    'هامش الإصلاحات المسلَّمة، حسب الفئة.',
  ),
  needs: ['reports.view', 'reports.financial', 'parts.view_buy_price'],
  filters: ['period', 'branchId', 'technicianId', 'categoryId'],
  read: readMargin,
  // The total sums the same devices as the categories, so checking it alone is enough to explain a
  // dash in any row of the table. Sales are checked apart, because their costs can be known while
  // those of repairs are not. Undefined sales add no section at all, which differs from sales that
  // sum up to zero.
  layout: ({ total, byCategory, sales }) => [
    tiles(total, columns, { note: whatIsLabor }),
    table(byCategory, categoryColumns, {
      name: 'by_category',
      bars: 'margin',
      note: total.margin === null ? lacksCosts : undefined,
    }),
    ...(sales
      ? [tiles(sales, salesColumns, { name: 'sales', note: sales.margin === null ? lacksCosts : undefined })]
      : []),
  ],
});
