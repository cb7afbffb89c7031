/*
 * Defines the columns of the customer table, once for the plain list and once for the search for
 * debts. The second set is derived from the first, so a column added or changed there appears in
 * both. Cells that need the language or the formats are small components, because the column
 * functions are plain functions where hooks don't belong.
 */
import { repairsOpenAndAll } from '#core/l10n/counts/customers.ts';
import { owes } from '#core/l10n/customer-money.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Formatted } from '#core/ui/figures/formatted.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import type { Column } from '#core/ui/list/column.ts';
import { menuColumn } from '#core/ui/list/menu-column.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import { CustomerName } from '../../components/customer-name.tsx';
import type { CustomerSummary } from '../../data/customer-list.ts';
import * as texts from './texts.ts';

/**
 * The titles are text entries, not translated strings, since no language is known when the module
 * loads.
 */
export const customerColumns: readonly Column<CustomerSummary>[] = [
  {
    key: 'name',
    title: texts.name,
    value: (customer) => <CustomerName customer={customer} />,
    // Lower case, so that capitals don't affect the order.
    sort: (customer) => customer.name.toLowerCase(),
    share: 3,
    minWidth: 200,
  },
  {
    key: 'phone',
    title: texts.phones,
    value: ({ primaryPhone }) => primaryPhone && <Phone phone={primaryPhone} />,
    width: 140,
  },
  {
    key: 'cases',
    title: texts.repairs,
    value: (customer) => <Repairs customer={customer} />,
    // Sorts by all repairs, although the cell also shows the open ones.
    sort: (customer) => customer.casesCount,
    align: 'end',
    width: 140,
  },
  {
    key: 'total',
    title: texts.totalSpent,
    value: (customer) => <MoneyText amount={customer.totalPaid} />,
    sort: (customer) => customer.totalPaid,
    align: 'end',
    width: 130,
    desktopOnly: true,
  },
  {
    key: 'balance',
    title: texts.balance,
    value: (customer) => <MoneyText amount={customer.balance} tone="signed" />,
    sort: (customer) => customer.balance,
    align: 'end',
    width: 120,
  },
  {
    key: 'last-visit',
    title: texts.lastVisit,
    value: ({ lastVisitAt }) => lastVisitAt !== null && <Formatted as="date" value={lastVisitAt} />,
    // Turns null into undefined, so a customer without a visit has no sort value.
    sort: (customer) => customer.lastVisitAt ?? undefined,
    width: 130,
  },
  {
    key: 'tags',
    title: texts.tags,
    // The comparison gives false for an empty list. A bare length would give 0, which React would
    // print in the cell.
    value: ({ tags }) => tags.length > 0 && <UserText>{tags.join(', ')}</UserText>,
    share: 2,
    desktopOnly: true,
  },
  menuColumn,
];

/** Who looks for debts sees what each customer owes, which a deposit can hide in their balance. */
export const debtorColumns = customerColumns.map(
  (column): Column<CustomerSummary> =>
    column.key === 'balance'
      ? {
          ...column,
          title: owes,
          // Title, figure and sorting are replaced together, so that the order matches the figure
          // shown. Key, width and alignment stay those of the balance column, whose key is what
          // finds it here.
          value: ({ debtTotal }) => <MoneyText amount={debtTotal} tone="debt" />,
          sort: ({ debtTotal }) => debtTotal,
        }
      : column,
);

/**
 * A component rather than a call in the column, because `useFormats` is a hook.
 */
function Phone({ phone }: { phone: string }) {
  return useFormats().phone(phone);
}

function Repairs({ customer }: { customer: CustomerSummary }) {
  return useText()(repairsOpenAndAll, { open: customer.openCasesCount, all: customer.casesCount });
}
