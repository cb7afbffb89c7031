/*
 * Lists the sales for which one customer still owes money, within one tenant. The database
 * computes the amount owed and filters on it, so callers get finished figures.
 */
import { money, nullable, uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import { sales } from '#core/db/tables/sales.ts';
import { owedForSale, unpaidSale } from '#core/money/unpaid-sales.ts';
import type { OfShop } from '#core/shop/viewer.ts';

/**
 * The keys match the selected columns in camel case, so a renamed alias in the query has to be
 * renamed here too.
 */
const shape = { saleId: uuid(), branchId: nullable(uuid()), owed: money() };

/** A sale on credit with what the customer still owes for it. */
export type UnpaidSale = Shaped<typeof shape>;

/** A customer's unpaid sales, oldest first. */
export function listUnpaidSales(
  read: Reader,
  { tenantId }: OfShop,
  customerId: string,
): Promise<UnpaidSale[]> {
  return read.all(
    sql`SELECT s.id AS sale_id, s.branch_id, ${owedForSale} AS owed FROM ${sales} s
        WHERE ${liveRowsOf(tenantId, 's')} AND s.customer_id = ${customerId} AND ${unpaidSale} ORDER BY s.sold_at, s.id`,
    shape,
  );
}
