/*
 * Defines the columns of the expenses table. Each one pairs what a cell shows with the raw value
 * it is sorted by, so the order does not depend on formatted dates or translated labels. The small
 * components at the end exist because translating needs a hook.
 */
import { expenseCategories, paymentMethods } from '#core/codes/payments.ts';
import { nameOfCode } from '#core/data/codes.ts';
import { useText } from '#core/l10n/language.ts';
import { Formatted } from '#core/ui/figures/formatted.tsx';
import type { Column } from '#core/ui/list/column.ts';
import { UserText } from '#core/ui/list/user-text.tsx';
import type { Expense } from '../../data/expenses/list-expenses.ts';
import { expenseTitles, receipt } from '../../texts.ts';
import { ExpenseAmount } from './expense-amount.tsx';
import { ExpenseReceipt } from './expense-receipt.tsx';

export const expenseColumns: readonly Column<Expense>[] = [
  { key: 'receipt', title: receipt, value: (expense) => <ExpenseReceipt expense={expense} />, width: 96 },
  {
    key: 'date',
    title: expenseTitles.date,
    value: ({ spentAt }) => <Formatted as="date" value={spentAt} />,
    // Sorts by the stored time, so expenses of the same day keep their order within the day
    // although only the date is shown.
    sort: (expense) => expense.spentAt,
    width: 112,
  },
  {
    key: 'label',
    title: expenseTitles.label,
    value: (expense) => (expense.note ? <UserText>{expense.note}</UserText> : <Category expense={expense} />),
    // Lower case makes "taxi" and "Taxi" sort together. An expense without a note has no sort
    // value.
    sort: (expense) => expense.note?.toLowerCase(),
    share: 2,
  },
  {
    key: 'category',
    title: expenseTitles.category,
    value: (expense) => <Category expense={expense} />,
    // Follows the order of the code list, which is the same in each language.
    sort: (expense) => expenseCategories.all.indexOf(expense.category),
    minWidth: 152,
  },
  {
    key: 'method',
    title: expenseTitles.method,
    value: (expense) => <Method expense={expense} />,
    // The cast lets `indexOf` take a method that is not among the known codes. Such a method gives
    // -1 and so ranks below the first known one, which has 0.
    sort: (expense) => (paymentMethods.all as readonly string[]).indexOf(expense.method),
  },
  {
    key: 'user',
    title: expenseTitles.user,
    value: (expense) => expense.userName && <UserText>{expense.userName}</UserText>,
    sort: (expense) => expense.userName?.toLowerCase(),
    desktopOnly: true,
  },
  {
    key: 'amount',
    title: expenseTitles.amount,
    value: (expense) => <ExpenseAmount expense={expense} />,
    // A voided expense sorts by its original amount, which is also what its cell shows.
    sort: (expense) => expense.amount,
    minWidth: 120,
    align: 'end',
  },
];

/**
 * A component rather than a plain function, because `useText` may be called only while a component
 * renders. The label and category columns share it.
 */
function Category({ expense }: { expense: Expense }) {
  return <UserText lines={2}>{useText()(expenseCategories.labels[expense.category])}</UserText>;
}

function Method({ expense: { method } }: { expense: Expense }) {
  return nameOfCode(useText(), paymentMethods, method);
}
