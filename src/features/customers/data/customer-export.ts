/*
 * Describes the columns of the customer file, each with a title, a way to read its value from a
 * CustomerSummary and, where needed, a type. The file of debtors is derived from the same list
 * with one column exchanged, so a column added to customerExport appears in both.
 */
import { customerTypes } from '#core/codes/customers.ts';
import type { ExportColumn, ExportTable } from '#core/export/export-table.ts';
import { owes } from '#core/l10n/customer-money.ts';
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import { lastVisit, vip } from '../texts.ts';
import type { CustomerSummary } from './customer-list.ts';

/**
 * Kept as a constant because debtorExport finds this column with ===. An equal object written
 * straight into the list would not be found, and the debtors' file would go on showing the
 * balance.
 */
const balance: ExportColumn<CustomerSummary> = {
  title: words.balance,
  type: 'money',
  // May be lower than what is owed: a debt of 3000 and a deposit of 1000 for another repair give
  // 2000, while debtTotal stays at 3000.
  value: (customer) => customer.balance,
};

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
    balance,
    {
      title: lastVisit,
      type: 'date',
      value: (customer) => customer.lastVisitAt,
    },
    { title: vip, type: 'boolean', value: (customer) => customer.isVip },
  ],
};

/** The file of those with debts tells what each owes, as their list does. */
export const debtorExport: ExportTable<CustomerSummary> = {
  ...customerExport,
  columns: customerExport.columns.map((column) =>
    column === balance ? { title: owes, type: 'money', value: ({ debtTotal }) => debtTotal } : column,
  ),
};
