/*
 * Describes the expense list as a table for export: a title for each column and how its value is
 * read from an `Expense`, with codes turned into words of the reader's language.
 */
import { expenseCategories, paymentMethods } from '#core/codes/payments.ts';
import { nameOfCode } from '#core/data/codes.ts';
import type { ExportTable } from '#core/export/export-table.ts';
import { lacksAnyExpensesProvider } from '#core/sync/arriving.ts';
import { expenseTitles, voided } from '../../texts.ts';
import type { Expense } from './list-expenses.ts';

export const expenseExport: ExportTable<Expense> = {
  name: 'depenses',
  lacks: lacksAnyExpensesProvider,
  columns: [
    { title: expenseTitles.date, type: 'date', value: (expense) => expense.spentAt },
    { title: expenseTitles.label, value: (expense) => expense.note },
    { title: expenseTitles.category, value: (expense, t) => t(expenseCategories.labels[expense.category]) },
    {
      title: expenseTitles.method,
      // The stored method may be a code that only a later version knows, so it goes through
      // `nameOfCode` instead of a direct look-up in the labels.
      value: (expense, t) => nameOfCode(t, paymentMethods, expense.method),
    },
    { title: expenseTitles.user, value: (expense) => expense.userName },
    { title: expenseTitles.amount, type: 'money', value: (expense) => expense.amount },
    { title: voided, type: 'boolean', value: (expense) => expense.voidedAt !== null },
  ],
};
