import { caseStatuses } from '#core/codes/cases.ts';
import type { ExportTable } from '#core/export/export-table.ts';
import { text } from '#core/l10n/text.ts';
import { columnTitles } from '../../texts.ts';
import { type CaseSummary, caseDeviceLine, caseDisplayReference } from '../case-summary.ts';

/** The active repairs in a file. */
export const activeCaseExport: ExportTable<CaseSummary> = {
  name: 'reparations',
  columns: [
    { title: text('Référence', 'Reference', 'المرجع'), value: caseDisplayReference },
    { title: columnTitles.customer, value: (repair) => repair.customerName },
    {
      title: text('Téléphone client', 'Customer phone', 'هاتف الزبون'),
      value: (repair) => repair.customerPhone,
    },
    { title: columnTitles.devices, value: caseDeviceLine },
    { title: columnTitles.status, value: (repair, t) => t(caseStatuses.labels[repair.status]) },
    { title: columnTitles.technician, value: (repair) => repair.technicianName },
    { title: columnTitles.promised, type: 'date', value: (repair) => repair.promisedAt },
    { title: text('Solde', 'Balance', 'الرصيد'), type: 'money', value: (repair) => repair.balance },
  ],
};
