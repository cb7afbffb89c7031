/*
 * Finds what customers owe, as a total with the five largest debtors and as a list of unpaid
 * sales. For the total, repairs and sales are brought to one row shape in a subquery that both the
 * sum and the ranking read, so the two rest on the same conditions.
 */
import { integer, money, nullable, string } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { every, namesOf, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { sales } from '#core/db/tables/sales.ts';
import { unpaid } from '#core/money/unpaid-repairs.ts';
import { owedForSale, unpaidSale } from '#core/money/unpaid-sales.ts';
import { figureQuery, figureQueryBy } from '#core/shop/figure-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { countsFor } from '../counts-for.ts';
import { countedSales } from '../sales-made.ts';

const needsOneOf = ['reports.financial', 'payments.view'] as const;

/** The total that customers owe for repairs and sales, and the customers who owe most. */
export const unpaidProvider = figureQuery('unpaid', undefined, readUnpaid, { needsOneOf });

export async function readUnpaid(read: Reader, viewer: Viewer) {
  // The 1 and 0 in each half tell repairs from sales, so that summing them later counts each kind.
  // With a plain UNION, two repairs of one customer with equal balances would merge into one.
  const owed = sql`(
    SELECT c.customer_id, c.balance, 1 AS repairs, 0 AS sales FROM ${cases} c WHERE ${every(countsFor(viewer), unpaid)}
    UNION ALL
    SELECT s.customer_id, ${owedForSale}, 0, 1 FROM ${sales} s WHERE ${every(countedSales(viewer), unpaidSale)})`;
  // The sum over no rows is null, hence COALESCE. DISTINCT skips null, so a debt without a
  // customer adds to the total but not to the number of customers.
  const totals = await read.first(
    sql`SELECT COALESCE(sum(balance), 0) AS total, count(DISTINCT customer_id) AS customers FROM ${owed}`,
    { total: money(), customers: integer() },
  );
  // Debts without a customer form one group with a null id, which the LEFT JOIN keeps and which
  // can take one of the five places.
  const debtors = await read.all(
    sql`SELECT o.customer_id, cu.name, sum(o.balance) AS balance, sum(o.repairs) AS repairs, sum(o.sales) AS sales
        FROM ${owed} o LEFT JOIN ${customers} cu ON cu.id = o.customer_id
        GROUP BY o.customer_id ORDER BY balance DESC, o.customer_id LIMIT 5`,
    {
      customerId: nullable(string()),
      name: nullable(string()),
      balance: money(),
      repairs: integer(),
      sales: integer(),
    },
  );
  return { total: totals?.total ?? 0, customers: totals?.customers ?? 0, debtors };
}

/** The unpaid sales of all customers or of one, the largest debt first. */
export const unpaidSalesProvider = figureQueryBy('unpaidSales', [], listUnpaidSales, { needsOneOf });

const unpaidOne = pick(sales, 'id', 'number', 'customerName', 'soldAt');

export function listUnpaidSales(read: Reader, viewer: Viewer, customerId: string | null | undefined) {
  // Undefined adds no condition and lists the sales of all, while null asks for sales without a
  // customer. IS matches null, which = would not.
  const ofCustomer = customerId !== undefined && sql`s.customer_id IS ${customerId}`;
  return read.all(
    sql`SELECT ${namesOf(unpaidOne, 's')}, ${owedForSale} AS owed FROM ${sales} s
        WHERE ${every(countedSales(viewer), unpaidSale, ofCustomer)} ORDER BY owed DESC, s.id`,
    { ...unpaidOne, owed: money() },
  );
}
