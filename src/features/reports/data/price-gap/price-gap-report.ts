/*
 * Declares the report that compares accepted prices with final ones. `readPriceGap` delivers a
 * total, two groupings and the devices behind them, and `layout` shows these from the summary down
 * to the single device. The total and both groupings have the same shape, so they share one list
 * of columns.
 */
import { text } from '#core/l10n/text.ts';
import { report } from '../report/report.ts';
import { type ReportColumn, table, tiles } from '../report/sections.ts';
import { type PricedDevice, type PriceGap, type PriceGaps, readPriceGap } from './read-price-gap.ts';

/**
 * `avg_gap_percent` is the mean of the devices' percentages, so it can't be recalculated from the
 * sums of `agreed` and `actual` beside it. It is null if no device has a percentage.
 */
const totals: readonly ReportColumn<PriceGap>[] = [
  { name: 'items', kind: 'count', value: ({ items }) => items },
  { name: 'agreed', kind: 'money', value: ({ agreed }) => agreed },
  { name: 'actual', kind: 'money', value: ({ actual }) => actual },
  { name: 'gap', kind: 'money', value: ({ gap }) => gap },
  { name: 'avg_gap_percent', kind: 'percent', value: ({ averagePercent }) => averagePercent },
  { name: 'over_threshold', kind: 'count', value: ({ overThreshold }) => overThreshold },
  { name: 'requoted', kind: 'count', value: ({ requoted }) => requoted },
];

const technicianColumns: readonly ReportColumn<PriceGaps['byTechnician'][number]>[] = [
  { name: 'technician', kind: 'technician', value: ({ name }) => name },
  ...totals,
];

const categoryColumns: readonly ReportColumn<PriceGaps['byCategory'][number]>[] = [
  { name: 'category', kind: 'category', value: ({ name }) => name },
  ...totals,
];

/**
 * `over_threshold` is a yes or no for one device here, but a count in the lists above.
 */
const deviceColumns: readonly ReportColumn<PricedDevice>[] = [
  { name: 'reference', kind: 'reference', value: ({ reference }) => reference },
  { name: 'delivered_on', kind: 'date', value: ({ closedAt }) => closedAt },
  { name: 'agreed', kind: 'money', value: ({ agreed }) => agreed },
  { name: 'actual', kind: 'money', value: ({ actual }) => actual },
  { name: 'gap', kind: 'money', value: ({ gap }) => gap },
  { name: 'gap_percent', kind: 'percent', value: ({ gapPercent }) => gapPercent },
  { name: 'over_threshold', kind: 'yesNo', value: ({ isOverThreshold }) => isOverThreshold },
];

/**
 * Needs no right to see buying prices, unlike the margin report, because no cost appears in it.
 */
export const priceGapReport = report({
  title: text('Prix convenu vs prix réel', 'Agreed vs actual price', 'السعر المتفق عليه مقابل السعر الفعلي'),
  description: text(
    'Écarts entre devis accepté et prix final.',
    'Gaps between the accepted quote and the final price.',
    'الفروق بين عرض السعر المقبول والسعر النهائي.',
  ),
  needs: ['reports.view', 'reports.financial'],
  filters: ['period', 'branchId', 'technicianId', 'categoryId'],
  read: readPriceGap,
  // Rows keep the order in which they were read: devices come with the largest gap first. They are
  // identified by their own id, since the devices of one repair share its reference. `bars` refers
  // to a column by its name.
  layout: ({ total, byTechnician, byCategory, devices }) => [
    tiles(total, totals),
    table(byTechnician, technicianColumns, { name: 'by_technician', bars: 'avg_gap_percent' }),
    table(byCategory, categoryColumns, { name: 'by_category' }),
    table(devices, deviceColumns, { name: 'items', rowId: ({ id }) => id }),
  ],
});
