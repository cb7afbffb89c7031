import { nullable, string, timestamp } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { users } from '#core/db/tables/users.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';

/**
 * The payments of a repair that somebody has deleted. They count nowhere, and stand in the repair's history with who has deleted
 * them and why. Reversals are only deleted where two members had made the same.
 */
export function deletedPayments(caseId: string): Sql {
  return sql`SELECT *, updated_by AS deleted_by FROM ${payments}
    WHERE deleted_at IS NOT NULL AND type <> 'reversal' AND (case_id = ${caseId}
      OR id IN (SELECT payment_id FROM ${paymentAllocations} WHERE case_id = ${caseId}))`;
}

const shape = {
  ...pick(payments, 'id', 'number', 'amount', 'deletedReason', 'localDirty'),
  deletedAt: timestamp(),
  deletedByName: nullable(string()),
};

export type DeletedPayment = Shaped<typeof shape>;

export const deletedPaymentsProvider = queryOfCase('deletedPayments', [], (read, _, caseId) =>
  listDeletedPayments(read, caseId),
);

export function listDeletedPayments(read: Reader, caseId: string): Promise<DeletedPayment[]> {
  return read.all(
    sql`SELECT p.*, u.name AS deleted_by_name FROM (${deletedPayments(caseId)}) p
        LEFT JOIN ${users} u ON u.id = p.deleted_by`,
    shape,
  );
}
