/*
 * Declares the stock report as one object: its texts, the permissions it needs, its filters, the
 * function that reads the figures and a layout that shows them. The column lists are plain data,
 * in which an entry pairs a name and a kind with a function that takes one value out of a row. The
 * layout queries nothing itself. It hands slices of what readStock returned to the section
 * builders, each with the list of columns that fits its rows.
 */
import { text } from '#core/l10n/text.ts';
import { report } from '../report/report.ts';
import { bars, type ReportColumn, table, tiles } from '../report/sections.ts';
import { readStock, type Stock, type StockMovement } from './read-stock.ts';
import type { StockedPart } from './stocked-parts.ts';

/**
 * Takes the whole stock as its row, because the first four figures come from the total and the
 * last two from the movements in the period.
 */
const totals: readonly ReportColumn<Stock>[] = [
  { name: 'parts', kind: 'count', value: ({ total }) => total.parts, testId: 'stock-parts' },
  { name: 'qty', kind: 'count', value: ({ total }) => total.qty, testId: 'stock-qty' },
  { name: 'value_cost', kind: 'money', value: ({ total }) => total.cost, testId: 'stock-value-cost' },
  { name: 'value_sell', kind: 'money', value: ({ total }) => total.sale, testId: 'stock-value-sell' },
  { name: 'consumed', kind: 'count', value: ({ movement }) => movement.consumed, testId: 'stock-consumed' },
  { name: 'sold', kind: 'count', value: ({ movement }) => movement.sold, testId: 'stock-sold' },
];

const rotation: readonly ReportColumn<StockMovement>[] = [
  { name: 'average_stock', kind: 'quantity', value: ({ averageStock }) => averageStock },
  { name: 'rotation', kind: 'quantity', value: ({ rotation }) => rotation },
  { name: 'days_of_cover', kind: 'quantity', value: ({ daysOfCover }) => daysOfCover },
];

const part: readonly ReportColumn<StockedPart>[] = [
  { name: 'part', kind: 'text', value: ({ name }) => name },
  { name: 'sku', kind: 'reference', value: ({ sku }) => sku || null },
];

/**
 * Shared by the tables of negative and dead stock. The lists of used and low parts bring their own
 * column of the same name, which holds the pieces used in the period and the pieces available, so
 * the two must not be mixed up.
 */
const qty: ReportColumn<StockedPart> = { name: 'qty', kind: 'count', value: ({ qty }) => qty, main: true };

const used: readonly ReportColumn<StockedPart>[] = [
  ...part,
  { name: 'qty', kind: 'count', value: ({ used }) => used, main: true },
  { name: 'qty_sold', kind: 'count', value: ({ sold }) => sold },
  { name: 'cost', kind: 'money', value: ({ usedCost }) => usedCost },
];

/**
 * Shows the available pieces and not those on the shelf, so the number next to the threshold
 * leaves out what is reserved.
 */
const low: readonly ReportColumn<StockedPart>[] = [
  ...part,
  { name: 'qty', kind: 'count', value: ({ available }) => available, main: true },
  { name: 'alert_threshold', kind: 'count', value: ({ alertThreshold }) => alertThreshold },
];

const dead: readonly ReportColumn<StockedPart>[] = [
  ...part,
  qty,
  { name: 'last_movement', kind: 'date', value: ({ lastMovementAt }) => lastMovementAt },
  { name: 'value_cost', kind: 'money', value: ({ cost }) => cost },
];

const lacksCosts = text(
  "Un tiret remplace la valeur au coût tant que le prix d'achat d'une pièce en stock n'est pas connu.",
  'A dash stands for the value at cost while the buying price of a part in stock is not known.',
  'تحلّ شرطة محل القيمة بالتكلفة ما دام سعر شراء قطعة في المخزون غير معروف.',
);

const rowId = ({ id }: StockedPart) => id;

export const stockReport = report({
  title: text('Stock', 'Stock', 'المخزون'),
  description: text(
    'Valorisation, rotation, stock bas et dormant.',
    'Valuation, rotation, low and dead stock.',
    'التقييم والدوران والمخزون المنخفض والراكد.',
  ),
  needs: ['reports.view', 'parts.view'],
  isAboutParts: true,
  filters: ['period', 'branchId', 'partCategoryId', 'supplierId'],
  read: readStock,
  // The note depends on null alone. For a member who may not see costs the total is undefined, and
  // a note about an unknown buying price would give them a wrong reason, so the comparison must
  // stay strict.
  layout: (stock) => [
    tiles(stock, totals, { note: stock.total.cost === null ? lacksCosts : undefined }),
    tiles(stock.movement, rotation, { name: 'rotation', testId: 'stock-rotation' }),
    bars(
      stock.byCategory,
      [
        { name: 'category', kind: 'category', value: ({ name }) => name },
        { name: 'value_sell', kind: 'money', value: ({ sale }) => sale },
      ],
      { name: 'by_category', testId: 'stock-by-category' },
    ),
    table(stock.negative, [...part, qty], { name: 'negative', rowId, testId: 'stock-negative' }),
    table(stock.mostUsed, used, { name: 'most_used', rowId, first: 20, testId: 'stock-most-used' }),
    table(stock.low, low, { name: 'low_stock', rowId, staysEmpty: true, testId: 'stock-low' }),
    table(stock.dead, dead, { name: 'dead_stock', rowId, staysEmpty: true, testId: 'stock-dead' }),
  ],
});
