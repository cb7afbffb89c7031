import { money } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { givenUpOf } from '#core/money/given-up.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';

/** The amount received for a repair. Written-off debts do not count, because nobody is thanked for them. */
export const receivedMoneyProvider = queryOfCase('receivedMoney', 0, (read, _, caseId) =>
  readReceivedMoney(read, caseId),
);

export async function readReceivedMoney(read: Reader, caseId: string): Promise<number> {
  const repair = await read.first(
    sql`SELECT c.paid_total - ${givenUpOf(sql`c.id`)} AS amount FROM ${cases} c WHERE c.id = ${caseId}`,
    { amount: money() },
  );
  return repair?.amount ?? 0;
}
