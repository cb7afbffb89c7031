import { notDeleted } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { payments } from '#core/db/tables/payments.ts';

/**
 * Joins to the payments `p` the payment on account `a` that their money came with. Who pays all that they owe also pays what they
 * bought on credit: the server takes that from their credit at the same moment, and so it is found by its time.
 *
 *     sql`SELECT coalesce(a.method, p.method) AS method FROM ${payments} p ${withAccountPayment}`
 */
export const withAccountPayment = sql`LEFT JOIN ${payments} a ON a.id = iif(
  p.sale_id IS NOT NULL AND p.method = 'customer_credit', (SELECT q.id FROM ${payments} q
    WHERE q.customer_id = p.customer_id AND q.case_id IS NULL AND q.sale_id IS NULL AND ${notDeleted('q')}
      AND q.type <> 'write_off' AND q.method <> 'customer_credit' AND q.received_at = coalesce(
        (SELECT received_at FROM ${payments} WHERE id = p.reversed_payment_id), p.received_at) LIMIT 1), NULL)`;
