import { isClosedStatus } from '#core/codes/cases.ts';
import { sumOf } from '#core/data/group-by.ts';
import { money, uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { readRow } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { payments } from '#core/db/tables/payments.ts';
import { givenUpSince } from '#core/money/given-up.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import { creditLeft, readCustomerCredit } from './customer-credit.ts';
import { takenFrom } from './money-back.ts';

export const ownCreditProvider = queryOfCase('ownCredit', 0, async (read, { tenantId }, caseId) => {
  const repair = await readRow(read, cases, tenantId, caseId);
  const left = repair ? await listOwnCredit(read, repair) : [];
  return sumOf(left, ({ amount }) => amount);
});

type Repair = Pick<Row<typeof cases>, 'id' | 'tenantId' | 'customerId' | 'status'>;

/**
 * The payments for this visit of a closed repair that were too much then, and what is left of them as the customer's credit. If the
 * repair loses another payment, these pay it: nobody has credit and a debt for the same repair.
 */
export async function listOwnCredit(read: Reader, { id, tenantId, customerId, status }: Repair) {
  if (!isClosedStatus(status)) return [];
  const left = await read.all(
    sql`SELECT p.id AS payment_id, ${creditLeft} AS amount FROM ${payments} p JOIN ${cases} c ON c.id = p.case_id
        WHERE c.id = ${id} AND ${liveRowsOf(tenantId, 'p')} AND p.customer_id = ${customerId} AND p.amount > 0
          AND p.method <> 'customer_credit' AND NOT p.is_reversed AND p.received_at >= ${givenUpSince}
          AND ${creditLeft} > 0 ORDER BY p.received_at, p.id`,
    { paymentId: uuid(), amount: money() },
  );
  // Some of it can be spent by now.
  return left.length > 0 ? takenFrom(left, await readCustomerCredit(read, { tenantId }, customerId)) : [];
}
