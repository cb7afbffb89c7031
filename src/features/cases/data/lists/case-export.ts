/*
 * Defines the columns of two exports, one for active and one for closed repairs. Both start with
 * the same columns, which tell whose repair it is, and end with the balance; those between depend
 * on the list. Each column reads its value from a `CaseSummary`, so an export needs no query of
 * its own here.
 */
import { caseStatuses } from '#core/codes/cases.ts';
import type { ExportColumn, ExportTable } from '#core/export/export-table.ts';
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import { columnTitles } from '../../texts.ts';
import { type CaseSummary, caseDeviceLine, caseDisplayReference } from '../case-summary.ts';

/**
 * A row stands for a repair, not a device: several devices share one cell, such as `Samsung A54
 * +1`.
 */
const whose: readonly ExportColumn<CaseSummary>[] = [
  { title: text('Référence', 'Reference', 'المرجع'), value: caseDisplayReference },
  { title: columnTitles.customer, value: (repair) => repair.customerName },
  {
    title: text('Téléphone client', 'Customer phone', 'هاتف الزبون'),
    value: (repair) => repair.customerPhone,
  },
  { title: columnTitles.devices, value: caseDeviceLine },
];

const balance: ExportColumn<CaseSummary> = {
  title: words.balance,
  type: 'money',
  value: (repair) => repair.balance,
};

/**
 * The columns are written in this order. Status labels go through `t`, so they follow the language
 * of the export.
 */
export const activeCaseExport: ExportTable<CaseSummary> = {
  name: 'reparations',
  columns: [
    ...whose,
    { title: columnTitles.status, value: (repair, t) => t(caseStatuses.labels[repair.status]) },
    { title: columnTitles.technician, value: (repair) => repair.technicianName },
    { title: columnTitles.promised, type: 'date', value: (repair) => repair.promisedAt },
    balance,
  ],
};

/**
 * A closed repair's status is its outcome, so the same labels serve under another title.
 */
export const closedCaseExport: ExportTable<CaseSummary> = {
  name: 'historique',
  columns: [
    ...whose,
    { title: columnTitles.outcome, value: (repair, t) => t(caseStatuses.labels[repair.status]) },
    {
      title: text('Clôturé le', 'Closed', 'تاريخ الإغلاق'),
      type: 'date',
      value: (repair) => repair.closedAt,
    },
    balance,
  ],
};
