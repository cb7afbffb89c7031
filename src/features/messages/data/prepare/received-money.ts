/*
 * Finds the money received for the present visit of a repair. The first visit is answered from the
 * stored total, and a later one by summing the payments since the devices came back. An unknown
 * repair gives 0.
 */
import { integer, money, timestamp, uuid } from '#core/db/column.ts';
import { cameIn } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { sumsOf } from '#core/money/booked-money.ts';
import { givenUpOf } from '#core/money/given-up.ts';
import { readCaseMoney } from '#core/money/read-case-money.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';

/**
 * The amount received for a repair since its devices came in. Written-off debts do not count, because nobody is thanked for
 * them.
 */
export const receivedMoneyProvider = queryOfCase('receivedMoney', 0, (read, _, caseId) =>
  readReceivedMoney(read, caseId),
);

export async function readReceivedMoney(read: Reader, caseId: string): Promise<number> {
  const repair = await read.first(
    sql`SELECT c.tenant_id, c.current_cycle, c.paid_total - ${givenUpOf(sql`c.id`)} AS paid, ${cameIn} AS came_in
        FROM ${cases} c WHERE c.id = ${caseId}`,
    { tenantId: uuid(), currentCycle: integer(), paid: money(), cameIn: timestamp() },
  );
  // In cycle 1 no payment can belong to an earlier visit, so 600,000 paid less 400,000 given up
  // gives 200,000 without reading the payments.
  if (!repair || repair.currentCycle === 1) return repair?.paid ?? 0;
  const all = await readCaseMoney(read, repair.tenantId, caseId);
  // A payment at the very instant of cameIn counts, and a negative sum becomes 0.
  return Math.max(0, sumsOf(all.filter(({ receivedAt }) => receivedAt >= repair.cameIn)).paid);
}
