import { boolean, money, nullable, string, uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { users } from '#core/db/tables/users.ts';
import type { BookedMoney } from './booked-money.ts';

const fields = {
  ...pick(payments, 'id', 'number', 'receivedAt', 'method', 'type', 'amount'),
  ...pick(payments, 'stampDutyAmount', 'isReversed', 'reversedPaymentId'),
};

/** What was paid for a repair, or went back. */
export type CaseMoney = BookedMoney &
  Shaped<typeof fields> & { readonly caseId: string; readonly receivedByName: string | null };

/**
 * The money of repairs, the first first. Of a payment that was for several, each has its share.
 *
 *     const money = await readCaseMoney(read, tenantId, sql`SELECT id FROM ${cases} WHERE customer_id = ${id}`);
 */
export async function readCaseMoney(read: Reader, tenantId: string, caseIds: Sql): Promise<CaseMoney[]> {
  const rows = await read.all(
    sql`SELECT ${namesOf(fields, 'p')}, own.case_id, own.share, p.case_id IS own.case_id AND p.type <> 'write_off' AS is_own,
          (SELECT name FROM ${users} WHERE id = p.received_by) AS received_by_name
        FROM (
          SELECT case_id, payment_id, sum(amount) AS share FROM (
            SELECT case_id, payment_id, amount FROM ${paymentAllocations}
            WHERE case_id IN (${caseIds}) AND ${liveRowsOf(tenantId)}
            UNION ALL SELECT case_id, id, 0 FROM ${payments} WHERE case_id IN (${caseIds})
          ) GROUP BY case_id, payment_id
        ) own JOIN ${payments} p ON p.id = own.payment_id
        WHERE ${liveRowsOf(tenantId, 'p')} ORDER BY p.received_at, p.number_seq, p.id`,
    { ...fields, caseId: uuid(), share: money(), isOwn: boolean(), receivedByName: nullable(string()) },
  );
  return rows.map(({ share, isOwn, ...row }) =>
    // What a payment for several left, and the duty on it, belong to none of them. Of a loss, what was paid after all is none.
    isOwn
      ? { ...row, credited: row.amount - share }
      : { ...row, amount: share, credited: 0, stampDutyAmount: 0 },
  );
}
