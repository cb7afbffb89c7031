import { isClosedStatus } from '#core/codes/cases.ts';
import { money } from '#core/db/column.ts';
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

export const ownCreditProvider = queryOfCase('ownCredit', 0, async (read, { tenantId }, caseId) => {
  const repair = await readRow(read, cases, tenantId, caseId);
  return repair ? readOwnCredit(read, repair) : 0;
});

type Repair = Pick<Row<typeof cases>, 'id' | 'tenantId' | 'customerId' | 'status'>;

/**
 * The customer's credit that was paid for this visit of a closed repair, and was too much then. If the repair loses another payment,
 * this one pays it: nobody has credit and a debt for the same repair.
 */
export async function readOwnCredit(
  read: Reader,
  { id, tenantId, customerId, status }: Repair,
): Promise<number> {
  if (!isClosedStatus(status)) return 0;
  const left = await read.first(
    sql`SELECT coalesce(sum(${creditLeft}), 0) AS amount FROM ${payments} p JOIN ${cases} c ON c.id = p.case_id
        WHERE c.id = ${id} AND ${liveRowsOf(tenantId, 'p')} AND p.customer_id = ${customerId} AND p.amount > 0
          AND p.method <> 'customer_credit' AND NOT p.is_reversed AND p.received_at >= ${givenUpSince}`,
    { amount: money() },
  );
  if (left!.amount === 0) return 0;
  return Math.min(left!.amount, await readCustomerCredit(read, { tenantId }, customerId));
}
