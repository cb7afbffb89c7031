import { money, uuid } from '#core/db/column.ts';
import { liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

export const customerCreditProvider = shopQueryBy('customerCredit', 0, (read, shop, id: string) =>
  readCustomerCredit(read, shop, id),
);

/**
 * The money that the shop holds for a customer, or held once they had paid at some time: what they paid and no repair has
 * used yet, without what they have spent of it, on repairs or at the counter. Other money that was paid for a sale is no credit.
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

/** What customers have left with the shop, below nothing for one who spent more. Who never paid is left out. */
export async function readCustomerCredits(
  read: Reader,
  tenantId: string,
  customerIds: readonly string[],
  paidAt = Number.MAX_SAFE_INTEGER,
): Promise<ReadonlyMap<string, number>> {
  const rows = await read.all(
    sql`SELECT p.customer_id, sum(${creditLeft}) AS credit FROM ${payments} p
        WHERE ${liveRowsOf(tenantId, 'p')} AND p.customer_id IN ${customerIds} AND p.received_at <= ${paidAt}
        GROUP BY p.customer_id`,
    { customerId: uuid(), credit: money() },
  );
  return new Map(rows.map(({ customerId, credit }) => [customerId, credit]));
}

const used = sql`(SELECT sum(a.amount) FROM ${paymentAllocations} a WHERE a.payment_id = p.id AND ${notDeleted('a')})`;

/** What a payment `p` leaves as credit, or takes of it. */
export const creditLeft = sql`CASE
    WHEN p.type = 'write_off' THEN 0
    WHEN p.method = 'customer_credit' THEN -coalesce(${used}, p.amount)
    WHEN p.sale_id IS NOT NULL THEN 0
    ELSE p.amount - coalesce(${used}, 0)
  END`;
