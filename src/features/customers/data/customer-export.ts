import { customerTypes } from '#core/codes/customers.ts';
import type { ExportTable } from '#core/export/export-table.ts';
import { text } from '#core/l10n/text.ts';
import type { CustomerSummary } from './customer-list.ts';

/** The listed customers in a file. */
export const customerExport: ExportTable<CustomerSummary> = {
  name: 'clients',
  columns: [
    { title: text('Nom', 'Name', 'الاسم'), value: (customer) => customer.name },
    { title: text('Type', 'Type', 'النوع'), value: (customer, t) => t(customerTypes.labels[customer.type]) },
    { title: text('Entreprise', 'Company', 'الشركة'), value: (customer) => customer.companyName },
    { title: text('Téléphone', 'Phone', 'الهاتف'), value: (customer) => customer.primaryPhone },
    { title: text('Étiquettes', 'Tags', 'الوسوم'), value: (customer) => customer.tags.join(', ') },
    {
      title: text('Réparations', 'Repairs', 'الإصلاحات'),
      type: 'integer',
      value: (customer) => customer.casesCount,
    },
    {
      title: text('Total payé', 'Total paid', 'إجمالي المدفوع'),
      type: 'money',
      value: (customer) => customer.totalPaid,
    },
    { title: text('Solde', 'Balance', 'الرصيد'), type: 'money', value: (customer) => customer.balance },
    {
      title: text('Dernière visite', 'Last visit', 'آخر زيارة'),
      type: 'date',
      value: (customer) => customer.lastVisitAt,
    },
    { title: text('VIP', 'VIP', 'VIP'), type: 'boolean', value: (customer) => customer.isVip },
  ],
};
