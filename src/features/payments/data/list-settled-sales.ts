import { nullable, string } from '#core/db/column.ts';
import { liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import type { OfShop } from '#core/shop/viewer.ts';

const shape = {
  /** Null if the sale was made in a branch whose sales this device does not have. */
  number: nullable(string()),
  ...pick(payments, 'amount'),
};

/** A sale with the part of its price that was paid. */
export type SettledSale = Shaped<typeof shape>;

/**
 * The sales on credit that a payment on account has settled. The server pays them from the customer's credit at the
 * same moment, so they are found by the payment's time. With a time, also those that were taken back after it.
 */
export function listSettledSales(
  read: Reader,
  { tenantId }: OfShop,
  { customerId, receivedAt }: Pick<Row<typeof payments>, 'customerId' | 'receivedAt'>,
  at = Number.MAX_SAFE_INTEGER,
): Promise<SettledSale[]> {
  return read.all(
    sql`SELECT s.number, p.amount FROM ${payments} p LEFT JOIN ${sales} s ON s.id = p.sale_id
        WHERE ${liveRowsOf(tenantId, 'p')} AND p.customer_id = ${customerId} AND p.received_at = ${receivedAt}
          AND p.sale_id IS NOT NULL AND p.method = 'customer_credit' AND p.amount > 0 AND NOT EXISTS (
            SELECT 1 FROM ${payments} WHERE reversed_payment_id = p.id AND ${notDeleted()} AND received_at <= ${at})
        ORDER BY p.number_seq`,
    shape,
  );
}
