/*
 * Lists the expenses of a chosen period with their totals. `filteredBy` turns the days and the
 * filter into one SQL condition, and `filteredList` gets it together with the readers of rows and
 * totals. Both readers call the expenses table `e`, which the condition relies on.
 */
import type { ExpenseCategory } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { integer, money } from '#core/db/column.ts';
import { rowsInReach, within } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { filteredList, type ListFilter } from '#core/shop/filtered-list.ts';
import { listedDays, type ShopDays } from '#core/shop/listed-days.ts';
import { listExpenses } from './list-expenses.ts';

export interface ExpenseFilter extends ListFilter {
  /**
   * `undefined` means all categories.
   */
  readonly category: ExpenseCategory | undefined;
  readonly showsVoided: boolean;
}

const everyExpense: ExpenseFilter = { search: '', category: undefined, showsVoided: false };

/** The days whose expenses are listed. */
export const { period: expensesPeriodProvider, days: expenseDaysProvider } = listedDays(
  'expenses',
  'thisMonth',
);

/**
 * A condition that does not apply is `false` or `undefined` here instead of SQL, and `every` joins
 * the others.
 */
export function filteredBy(days: ShopDays, { category, showsVoided }: ExpenseFilter): Sql {
  return every(
    rowsInReach(days, 'e'),
    within(days, sql`e.spent_at`),
    !showsVoided && sql`e.voided_at IS NULL`,
    category && sql`e.category = ${category}`,
  );
}

/** The totals of the listed expenses, without voided ones. */
export interface ExpenseTotals {
  /**
   * Includes voided expenses if the condition lets them through, unlike the amounts.
   */
  readonly count: number;
  readonly amount: number;
  /** The total of each category. Those with the latest expenses come first. */
  readonly byCategory: readonly { readonly category: ExpenseCategory; readonly amount: number }[];
}

/**
 * Reads one row per category and adds them up here. `sum` over no rows is NULL in SQL, so
 * `coalesce` makes a category with only voided expenses come to 0.
 */
export async function readExpenseTotals(read: Reader, where: Sql): Promise<ExpenseTotals> {
  const sums = await read.all(
    sql`SELECT category, count(*) AS count, count(*) FILTER (WHERE voided_at IS NULL) AS live,
          coalesce(sum(amount) FILTER (WHERE voided_at IS NULL), 0) AS amount
        FROM ${expenses} e WHERE ${where} GROUP BY category ORDER BY max(spent_at) DESC`,
    { ...pick(expenses, 'category'), count: integer(), live: integer(), amount: money() },
  );
  // `live` drops categories in which all expenses are voided, though they still count. With 12,000
  // live and 50,000 voided in one category, `count` is 2 and both amounts are 12,000.
  return {
    count: sumOf(sums, ({ count }) => count),
    amount: sumOf(sums, ({ amount }) => amount),
    byCategory: sums.filter(({ live }) => live > 0).map(({ category, amount }) => ({ category, amount })),
  };
}

export const expensesOfDays = filteredList('expensesOfDays', {
  owner: expenseDaysProvider,
  unfiltered: everyExpense,
  where: filteredBy,
  rows: listExpenses,
  totals: readExpenseTotals,
  totalsAreFigures: true,
  keepsFilter: true,
});
