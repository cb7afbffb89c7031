import { customerTypes } from '#core/codes/customers.ts';
import type { ExportTable } from '#core/export/export-table.ts';
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import { lastVisit, vip } from '../texts.ts';
import type { CustomerSummary } from './customer-list.ts';

export const customerExport: ExportTable<CustomerSummary> = {
  name: 'clients',
  columns: [
    { title: words.name, value: (customer) => customer.name },
    { title: words.type, value: (customer, t) => t(customerTypes.labels[customer.type]) },
    { title: text('Entreprise', 'Company', 'الشركة'), value: (customer) => customer.companyName },
    { title: words.phone, value: (customer) => customer.primaryPhone },
    { title: text('Étiquettes', 'Tags', 'الوسوم'), value: (customer) => customer.tags.join(', ') },
    {
      title: words.repairs,
      type: 'integer',
      value: (customer) => customer.casesCount,
    },
    {
      title: words.totalPaid,
      type: 'money',
      value: (customer) => customer.totalPaid,
    },
    { title: words.balance, type: 'money', value: (customer) => customer.balance },
    {
      title: lastVisit,
      type: 'date',
      value: (customer) => customer.lastVisitAt,
    },
    { title: vip, type: 'boolean', value: (customer) => customer.isVip },
  ],
};
