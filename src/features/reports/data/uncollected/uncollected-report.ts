/*
 * Describes the report on uncollected repairs: tiles with totals, then a table with one row for
 * each repair. Both are fed from the one list that readUncollected returns, so they agree with
 * each other. The period is not among the filters, since the reader takes only the time zone from
 * it, and minDays sets how long a repair must have waited.
 */
import { sumOf } from '#core/data/group-by.ts';
import { text } from '#core/l10n/text.ts';
import { report } from '../report/report.ts';
import { type ReportColumn, table, tiles } from '../report/sections.ts';
import { readUncollected, type UncollectedRepair } from './read-uncollected.ts';

const totals: readonly ReportColumn<readonly UncollectedRepair[]>[] = [
  { name: 'cases', kind: 'count', value: (repairs) => repairs.length },
  { name: 'items', kind: 'count', value: (repairs) => sumOf(repairs, ({ items }) => items) },
  {
    name: 'balance',
    kind: 'money',
    // The reader withholds the balance in all rows or in none, so the first row tells whether
    // there can be a total. An empty list gives undefined as well, not 0.
    value: (repairs) =>
      repairs[0]?.balance === undefined ? undefined : sumOf(repairs, ({ balance = 0 }) => balance),
  },
];

const columns: readonly ReportColumn<UncollectedRepair>[] = [
  { name: 'reference', kind: 'reference', value: ({ reference }) => reference },
  { name: 'customer', kind: 'text', value: ({ customer }) => customer },
  { name: 'phone', kind: 'phone', value: ({ phone }) => phone },
  { name: 'ready_since', kind: 'date', value: ({ readyAt }) => readyAt },
  { name: 'days_waiting', kind: 'count', value: ({ daysWaiting }) => daysWaiting },
  { name: 'balance', kind: 'money', value: ({ balance }) => balance, main: true },
  { name: 'storage_fee', kind: 'money', value: ({ storageFee }) => storageFee },
  { name: 'last_contact', kind: 'date', value: ({ lastContactAt }) => lastContactAt },
  { name: 'reminders', kind: 'count', value: ({ reminders }) => reminders },
];

export const uncollectedReport = report({
  title: text('Appareils non récupérés', 'Uncollected devices', 'أجهزة لم تُستلم'),
  description: text(
    'Appareils prêts qui attendent leur client.',
    'Ready devices waiting for their customer.',
    'أجهزة جاهزة تنتظر زبائنها.',
  ),
  needs: ['reports.view'],
  filters: ['branchId', 'technicianId', 'categoryId', 'minDays'],
  read: readUncollected,
  layout: (repairs) => [
    tiles(repairs, totals),
    table(repairs, columns, { name: 'items', rowId: ({ id }) => id }),
  ],
});
