import { integer, money, nullable, string } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { every, sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { unpaid } from '#core/money/unpaid-repairs.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { countsFor } from '../counts-for.ts';

/** What customers owe for repairs, and who owes most. */
export const unpaidProvider = shopQuery('unpaid', undefined, readUnpaid, {
  needs: ['reports.financial', 'payments.view'],
});

export async function readUnpaid(read: Reader, viewer: Viewer) {
  const where = every(countsFor(viewer), unpaid);
  const totals = await read.first(
    sql`SELECT COALESCE(sum(c.balance), 0) AS total, count(DISTINCT c.customer_id) AS customers
        FROM ${cases} c WHERE ${where}`,
    { total: money(), customers: integer() },
  );
  const debtors = await read.all(
    sql`SELECT c.customer_id, cu.name, sum(c.balance) AS balance, count(*) AS repairs
        FROM ${cases} c LEFT JOIN ${customers} cu ON cu.id = c.customer_id
        WHERE ${where} GROUP BY c.customer_id ORDER BY balance DESC, c.customer_id LIMIT 5`,
    {
      customerId: nullable(string()),
      name: nullable(string()),
      balance: money(),
      repairs: integer(),
    },
  );
  return { total: totals?.total ?? 0, customers: totals?.customers ?? 0, debtors };
}
