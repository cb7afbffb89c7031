import { money, uuid } from '#core/db/column.ts';
import { liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { readRow } from '#core/db/read-rows.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { allocatedBy } from '#core/money/payment-shares.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

export const customerCreditProvider = shopQueryBy('customerCredit', 0, (read, shop, id: string) =>
  readKnownCredit(read, shop, id),
);

/**
 * A customer's credit on a device, which may lack the payments of other branches. The row of the customer counts them all.
 * With a time, the credit that they had then, as far as the device knows of later payments.
 */
export async function readKnownCredit(
  read: Reader,
  shop: OfShop,
  customerId: string,
  paidAt?: number,
): Promise<number> {
  const credit = (await readRow(read, customers, shop.tenantId, customerId))?.creditCache ?? 0;
  if (paidAt === undefined) return credit;
  const known = async (at?: number) =>
    (await readCustomerCredits(read, shop.tenantId, [customerId], at)).get(customerId) ?? 0;
  const [now, then] = await Promise.all([known(), known(paidAt)]);
  return Math.max(0, credit - now + then);
}

/**
 * A customer's credit, added up from the payments in this database: what they paid and no repair or sale has used, less
 * what they spent of it. Money paid for a sale right away never becomes credit. With a time, the credit that they had then.
 */
export async function readCustomerCredit(
  read: Reader,
  { tenantId }: OfShop,
  customerId: string,
  paidAt = Number.MAX_SAFE_INTEGER,
): Promise<number> {
  const credits = await readCustomerCredits(read, tenantId, [customerId], paidAt);
  return Math.max(0, credits.get(customerId) ?? 0);
}

/**
 * The credit of several customers, without those who never paid. It is negative for a customer who spent more than
 * they had.
 */
export async function readCustomerCredits(
  read: Reader,
  tenantId: string,
  customerIds: readonly string[],
  paidAt = Number.MAX_SAFE_INTEGER,
): Promise<ReadonlyMap<string, number>> {
  const rows = await read.all(
    sql`SELECT p.customer_id, sum(${creditLeftAt(paidAt)}) AS credit FROM ${payments} p
        WHERE ${liveRowsOf(tenantId, 'p')} AND p.customer_id IN ${customerIds} AND p.received_at <= ${paidAt}
        GROUP BY p.customer_id`,
    { customerId: uuid(), credit: money() },
  );
  return new Map(rows.map(({ customerId, credit }) => [customerId, credit]));
}

function creditLeftAt(at: number): Sql {
  const used = sql`(SELECT sum(a.amount) FROM ${paymentAllocations} a
    WHERE a.payment_id = p.id AND ${notDeleted('a')} AND ${allocatedBy(at)})`;
  return sql`CASE
    WHEN p.type = 'write_off' THEN 0
    WHEN p.method = 'customer_credit' THEN -coalesce(${used}, p.amount)
    WHEN p.sale_id IS NOT NULL THEN 0
    ELSE p.amount - coalesce(${used}, 0)
  END`;
}

/** How much a payment `p` adds to its customer's credit, or takes from it. */
export const creditLeft = creditLeftAt(Number.MAX_SAFE_INTEGER);
