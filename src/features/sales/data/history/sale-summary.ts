import { paymentMethods } from '#core/codes/payments.ts';
import { boolean, integer, money, nullable, string } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { users } from '#core/db/tables/users.ts';
import { withAccountPayment } from '#core/money/paid-on-account.ts';
import { owedForSale } from '#core/money/unpaid-sales.ts';
import { branchNameOf } from '#core/shop/branch-names.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { linesWithoutDevice } from '../sold-devices.ts';
import { withUnknownCost } from './unknown-cost.ts';

const fields = {
  ...pick(sales, 'id', 'number', 'customerId', 'priceTier', 'discountAmount', 'total'),
  ...pick(sales, 'branchId', 'status', 'soldBy', 'soldAt', 'voidedAt', 'voidReason', 'localDirty'),
};

const shape = {
  ...fields,
  margin: nullable(money()),
  customerName: nullable(string()),
  soldByName: nullable(string()),
  /** Null in a shop with a single branch. */
  branchName: nullable(string()),
  paid: money(),
  /** What the customer still owes. */
  owed: money(),
  methods: nullable(string()),
  items: nullable(string()),
  lineCount: integer(),
  hasUsedDevice: boolean(),
  lacksDevice: boolean(),
};

/** One sale as lists and its page show it. The margin is null if it is unknown or if this member may not see it. */
export type SaleSummary = ReturnType<typeof summaryOf>;

/** The name of the customer of a sale `s`, as it was at the time. Null for a sale without a customer. */
export const nameOfBuyer = sql`coalesce(nullif(trim(s.customer_name), ''),
  (SELECT name FROM ${customers} WHERE id = s.customer_id))`;

/**
 * The payments `p` that add up to what was paid for a sale `s`. For a voided sale, the money given back with that is not
 * subtracted. A debt that was written off was never paid.
 */
export const paidForSale = sql`p.sale_id = s.id AND ${notDeleted('p')} AND p.type <> 'write_off'
  AND (s.status <> 'voided' OR p.type <> 'reversal' OR p.received_at < s.voided_at)`;

/** The methods by which a sale `s` was paid. A method that was reversed completely does not count. */
export const waysPaid = sql`SELECT coalesce(a.method, p.method) AS method FROM ${payments} p ${withAccountPayment}
  WHERE ${paidForSale} GROUP BY 1 HAVING sum(p.amount) > 0`;

const paid = sql`(SELECT coalesce(sum(p.amount), 0) FROM ${payments} p WHERE ${paidForSale})`;

/** A condition on the sales `s`: the customer still owes some of the price. */
export const stillOwed = sql`s.status = 'completed' AND ${owedForSale} > 0`;

/**
 * Reads the sales `s` that meet a condition, newest first.
 *
 *     readSales(read, viewer, sql`s.customer_id = ${customerId}`, 20)
 */
export async function readSales(
  read: Reader,
  { seesCosts }: Pick<Viewer, 'seesCosts'>,
  where: Sql,
  limit = -1,
): Promise<SaleSummary[]> {
  const ofSale = sql`l.sale_id = s.id AND ${notDeleted('l')}`;
  const name = sql`l.name || iif(l.qty > 1, ' ×' || l.qty, '')`;
  const found = await read.all(
    sql`SELECT ${namesOf(fields, 's')}, iif(${seesCosts} AND NOT ${withUnknownCost}, s.margin, NULL) AS margin, u.name AS sold_by_name,
          ${nameOfBuyer} AS customer_name, ${branchNameOf(sql`s.branch_id`)} AS branch_name,
          ${paid} AS paid, iif(s.status = 'completed', max(0, ${owedForSale}), 0) AS owed,
          (SELECT group_concat(method) FROM (${waysPaid})) AS methods,
          (SELECT group_concat(${name}, ', ' ORDER BY l.created_at, l.id) FROM ${saleLines} l WHERE ${ofSale}) AS items,
          (SELECT count(*) FROM ${saleLines} l WHERE ${ofSale}) AS line_count,
          EXISTS (SELECT 1 FROM ${saleLines} l WHERE ${ofSale} AND l.used_device_id IS NOT NULL) AS has_used_device,
          s.status = 'completed' AND EXISTS (SELECT 1 FROM ${linesWithoutDevice} WHERE l.sale_id = s.id) AS lacks_device
        FROM (SELECT * FROM ${sales} s WHERE ${where} ORDER BY s.sold_at DESC, s.id DESC LIMIT ${limit}) s
        LEFT JOIN ${users} u ON u.id = s.sold_by ORDER BY s.sold_at DESC, s.id DESC`,
    shape,
  );
  return found.map(summaryOf);
}

function summaryOf({ methods, ...sale }: Shaped<typeof shape>) {
  const used = methods?.split(',') ?? [];
  return { ...sale, methods: paymentMethods.all.filter((method) => used.includes(method)) };
}
