import { nullable, string } from '#core/db/column.ts';
import { liveRowsOf, rowsInReach } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { users } from '#core/db/tables/users.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

const fields = {
  ...pick(expenses, 'id', 'category', 'amount', 'spentAt', 'createdAt', 'note', 'reference'),
  ...pick(
    expenses,
    'cashSessionId',
    'branchId',
    'originDeviceId',
    'receiptAttachmentId',
    'voidedAt',
    'voidReason',
    'localDirty',
  ),
  /** As it is stored, also if only a later version of the app knows it. */
  method: string(),
};

const shape = { ...fields, userName: nullable(string()), sessionStatus: nullable(string()) };

/** An expense as lists show it, with its author and the status of its cash session. */
export type Expense = Shaped<typeof shape>;

/** The expenses `e` that meet a condition, newest first. */
export function listExpenses(read: Reader, where: Sql, limit = -1): Promise<Expense[]> {
  return read.all(
    sql`SELECT ${namesOf(fields, 'e')}, u.name AS user_name, iif(e.spent_at > s.closed_at, NULL, s.status) AS session_status
        FROM ${expenses} e LEFT JOIN ${users} u ON u.id = e.user_id
        LEFT JOIN ${cashSessions} s ON s.id = e.cash_session_id
        WHERE ${where} ORDER BY e.spent_at DESC, e.id DESC LIMIT ${limit}`,
    shape,
  );
}

export async function readExpense(read: Reader, viewer: OfShop, id: string): Promise<Expense | undefined> {
  return (await listExpenses(read, sql`e.id = ${id} AND ${rowsInReach(viewer, 'e')}`))[0];
}

export const expenseProvider = shopQueryBy('expense', undefined, readExpense);

/** The expenses that were paid out of the drawer during a session. */
export const sessionExpensesProvider = shopQueryBy(
  'sessionExpenses',
  [],
  (read, { tenantId }, sessionId: string) =>
    listExpenses(
      read,
      sql`${liveRowsOf(tenantId, 'e')} AND e.cash_session_id = ${sessionId} AND e.method = 'cash'
        AND e.spent_at <= coalesce(s.closed_at, e.spent_at) AND e.voided_at IS NULL`,
    ),
);
