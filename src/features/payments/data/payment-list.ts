import { type PaymentMethod, type PaymentType, paymentMethods, paymentTypes } from '#core/codes/payments.ts';
import { nullable, string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { users } from '#core/db/tables/users.ts';

const { id, number, customerId, caseId, saleId, branchId, amount, stampDutyAmount, method, type } =
  payments.columns;
const { reference, note, receivedAt, receivedBy, isReversed, localDirty } = payments.columns;

const shape = {
  ...{ id, number, customerId, caseId, saleId, branchId, amount, stampDutyAmount, method, type },
  ...{ reference, note, receivedAt, receivedBy, isReversed, localDirty },
  customerName: nullable(string()),
  caseReference: nullable(string()),
  receivedByName: nullable(string()),
};

/** One payment as lists show it. */
export interface PaymentListItem extends Omit<Shaped<typeof shape>, 'method' | 'type'> {
  /** Nothing for one that this version of the app does not know. */
  readonly method: PaymentMethod | undefined;
  readonly type: PaymentType;
}

/** The payments `p` of a shop that meet a condition, the last first. */
export async function listPayments(
  read: Reader,
  tenantId: string,
  condition: Sql,
): Promise<PaymentListItem[]> {
  const rows = await read.all(
    sql`SELECT p.*, cu.name AS customer_name, c.reference AS case_reference, u.name AS received_by_name
        FROM ${payments} p LEFT JOIN ${cases} c ON c.id = p.case_id
        LEFT JOIN ${customers} cu ON cu.id = p.customer_id LEFT JOIN ${users} u ON u.id = p.received_by
        WHERE ${liveRowsOf(tenantId, 'p')} AND ${condition} ORDER BY p.received_at DESC, p.id DESC`,
    shape,
  );
  return rows.map((row) => ({
    ...row,
    method: paymentMethods.read(row.method),
    type: paymentTypes.read(row.type),
  }));
}
