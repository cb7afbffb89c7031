import { money } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';

/**
 * The money that the shop holds for a customer: what they paid and no repair has used yet, without what they have
 * spent of it. What was paid at the counter for a sale is no credit.
 */
export async function readCustomerCredit(
  read: Reader,
  tenantId: string,
  customerId: string,
): Promise<number> {
  const row = await read.first(
    sql`SELECT coalesce(sum(CASE WHEN p.method = 'customer_credit' THEN -p.amount ELSE p.amount - coalesce(
            (SELECT sum(a.amount) FROM ${paymentAllocations} a WHERE a.payment_id = p.id AND ${notDeleted('a')}), 0)
          END), 0) AS credit
        FROM ${payments} p
        WHERE p.tenant_id = ${tenantId} AND p.customer_id = ${customerId} AND p.sale_id IS NULL AND ${notDeleted('p')}`,
    { credit: money() },
  );
  return Math.max(0, row?.credit ?? 0);
}
