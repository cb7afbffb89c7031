/*
 * Declares the report on refusals and reopenings: who may read it, which filters it takes and how
 * its figures are laid out. `report` passes the result of `readRefusalsReopens` to `layout`, which
 * builds the tiles and three tables. All four sections share the columns in `rates`, so a rate
 * added there appears in each of them.
 */
import { text } from '#core/l10n/text.ts';
import { report } from '../report/report.ts';
import { type ReportColumn, table, tiles } from '../report/sections.ts';
import { type Quality, type QualityRates, readRefusalsReopens } from './read-refusals-reopens.ts';

/**
 * These columns read only `QualityRates`, so they also fit rows that add a month or a name. A rate
 * of null keeps its column and is written as a dash, whereas undefined in all rows would remove
 * the column.
 */
const rates: readonly ReportColumn<QualityRates>[] = [
  { name: 'quote_refusal_rate', kind: 'percent', value: ({ quoteRefusals }) => quoteRefusals },
  { name: 'item_refusal_rate', kind: 'percent', value: ({ itemRefusals }) => itemRefusals },
  { name: 'reopen_rate', kind: 'percent', value: ({ reopens }) => reopens },
  { name: 'warranty_return_rate', kind: 'percent', value: ({ warrantyReturns }) => warrantyReturns },
  { name: 'not_repairable_rate', kind: 'percent', value: ({ notRepairable }) => notRepairable },
  { name: 'delivered', kind: 'count', value: ({ delivered }) => delivered },
];

const monthColumns: readonly ReportColumn<Quality['trend'][number]>[] = [
  { name: 'month', kind: 'month', value: ({ month }) => month },
  ...rates,
];

/**
 * A null name is written as "Unassigned".
 */
const technicianColumns: readonly ReportColumn<Quality['byTechnician'][number]>[] = [
  { name: 'technician', kind: 'technician', value: ({ name }) => name },
  ...rates,
];

/**
 * A null name is written as "No category".
 */
const categoryColumns: readonly ReportColumn<Quality['byCategory'][number]>[] = [
  { name: 'category', kind: 'category', value: ({ name }) => name },
  ...rates,
];

export const refusalsReopensReport = report({
  title: text('Refus et réouvertures', 'Refusals and reopens', 'الرفض وإعادة الفتح'),
  description: text(
    'Taux de refus de devis, de réouverture et de retour garantie.',
    'Quote refusal, reopen and warranty-return rates.',
    'نسب رفض عروض الأسعار وإعادة الفتح والإرجاع بالضمان.',
  ),
  needs: ['reports.view'],
  filters: ['period', 'branchId', 'technicianId', 'categoryId'],
  read: readRefusalsReopens,
  // Undefined figures give no sections at all, which is how a report says that it has nothing to
  // show.
  layout: (quality) =>
    quality
      ? [
          tiles(quality.total, rates),
          table(quality.trend, monthColumns, { name: 'trend', bars: 'quote_refusal_rate' }),
          table(quality.byTechnician, technicianColumns, { name: 'by_technician' }),
          table(quality.byCategory, categoryColumns, { name: 'by_category' }),
        ]
      : [],
});
