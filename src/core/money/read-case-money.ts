import { sumOf } from '#core/data/group-by.ts';
import { boolean, nullable, string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { users } from '#core/db/tables/users.ts';
import type { BookedMoney } from './booked-money.ts';
import { readPaymentShares, stoodAt } from './payment-shares.ts';

const fields = {
  ...pick(payments, 'id', 'number', 'receivedAt', 'method', 'type', 'amount'),
  ...pick(payments, 'stampDutyAmount', 'isReversed', 'reversedPaymentId'),
};

type CaseMoney = BookedMoney &
  Shaped<typeof fields> & {
    readonly receivedByName: string | null;
    /** The whole payment, if it covers more than this repair. */
    readonly wholeAmount?: number;
    /** What the repair gave back of it. */
    readonly givenBack: readonly { readonly at: number; readonly amount: number }[];
  };

/**
 * The payments and refunds of a repair, in order of time; with a time, as they stood then. If a payment covers several repairs,
 * only this one's share.
 */
export async function readCaseMoney(
  read: Reader,
  tenantId: string,
  caseId: string,
  at = Number.MAX_SAFE_INTEGER,
): Promise<CaseMoney[]> {
  const shares = await readPaymentShares(read, tenantId, caseId, at);
  const rows = await read.all(
    sql`SELECT ${namesOf(fields, 'p')}, p.case_id IS ${caseId} AND p.type <> 'write_off' AS is_own,
          (SELECT name FROM ${users} WHERE id = p.received_by) AS received_by_name
        FROM ${payments} p WHERE p.tenant_id = ${tenantId} AND ${stoodAt(at, 'p')} AND (p.case_id = ${caseId} OR p.id IN ${[...shares.keys()]})
        ORDER BY p.received_at, p.number_seq, p.id`,
    { ...fields, isOwn: boolean(), receivedByName: nullable(string()) },
  );
  const released = await read.all(
    sql`SELECT * FROM ${paymentAllocations} WHERE case_id = ${caseId} AND amount < 0 AND ${liveRowsOf(tenantId)}`,
    pick(paymentAllocations, 'paymentId', 'amount', 'createdAt'),
  );
  return rows.map(({ isOwn, ...money }) => {
    const givenBack = released
      .filter(({ paymentId }) => paymentId === money.id && money.amount > 0)
      .map(({ createdAt, amount }) => ({ at: createdAt, amount: -amount }));
    const row = { ...money, givenBack };
    const share = shares.get(row.id) ?? 0;
    if (isOwn) return { ...row, credited: row.amount - share };
    // For a payment that covered more than this repair, the credit and the stamp duty belong to none of what it covered. The part of
    // a write-off that was paid after all is no credit.
    const isWhole = share + sumOf(givenBack, ({ amount }) => amount) === row.amount;
    const stampDutyAmount = isWhole ? row.stampDutyAmount : 0;
    return { ...row, amount: share, wholeAmount: row.amount, credited: 0, stampDutyAmount };
  });
}
