import { nullable, string, timestamp } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { users } from '#core/db/tables/users.ts';
import { queryOfCase, shopQueryBy } from '#core/shop/shop-query.ts';

/**
 * Payments that somebody has deleted. They count nowhere, and stand in the history of their repair and on the page of their customer
 * with who has deleted them and why. Reversals are only deleted where two members had made the same.
 */
function deletedPayments(which: Sql): Sql {
  return sql`SELECT *, updated_by AS deleted_by FROM ${payments}
    WHERE deleted_at IS NOT NULL AND type <> 'reversal' AND (${which})`;
}

/** The deleted payments of a repair, with `deleted_by`. */
export function deletedPaymentsOf(caseId: string): Sql {
  return deletedPayments(sql`case_id = ${caseId}
    OR id IN (SELECT payment_id FROM ${paymentAllocations} WHERE case_id = ${caseId})`);
}

/**
 * The deleted payments of a customer, for repairs, sales and on account. What was written off for a sale goes by itself once that is
 * voided.
 */
export function deletedPaymentsBy(customerId: string): Sql {
  return deletedPayments(sql`customer_id = ${customerId} AND (type <> 'write_off' OR sale_id IS NULL)`);
}

const shape = {
  ...pick(payments, 'id', 'number', 'amount', 'deletedReason', 'localDirty'),
  deletedAt: timestamp(),
  deletedByName: nullable(string()),
};

export type DeletedPayment = Shaped<typeof shape>;

export const caseDeletedPaymentsProvider = queryOfCase('caseDeletedPayments', [], (read, _, caseId) =>
  listDeletedPayments(read, deletedPaymentsOf(caseId)),
);

export const customerDeletedPaymentsProvider = shopQueryBy(
  'customerDeletedPayments',
  [],
  (read, _, customerId: string) => listDeletedPayments(read, deletedPaymentsBy(customerId)),
);

/** Other devices only hear when a payment was deleted. Who did it and why is known where it was done, and to the server. */
export function listDeletedPayments(read: Reader, deleted: Sql): Promise<DeletedPayment[]> {
  return read.all(
    sql`SELECT p.*, u.name AS deleted_by_name FROM (${deleted}) p
        LEFT JOIN ${users} u ON u.id = p.deleted_by AND p.deleted_reason IS NOT NULL
        ORDER BY p.deleted_at DESC, p.id`,
    shape,
  );
}
