import { liveRowsOf } from '#core/db/conditions.ts';
import type { Shaped } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';

const shape = pick(caseCycles, 'id', 'number', 'openedAt', 'closedAt');

/** One time that the devices of a repair were in the shop. */
export type CaseCycle = Shaped<typeof shape>;

/** Newest first. */
export const caseCyclesProvider = queryOfCase('caseCycles', [], (read, { tenantId }, caseId) =>
  read.all(
    sql`SELECT * FROM ${caseCycles} WHERE case_id = ${caseId} AND ${liveRowsOf(tenantId)} ORDER BY number DESC`,
    shape,
  ),
);

/** What was paid from the opening of a cycle until the next one was opened. */
export function paymentsInCycle<P extends { readonly receivedAt: number }>(
  payments: readonly P[],
  { number, openedAt }: CaseCycle,
  cycles: readonly CaseCycle[],
): P[] {
  const end = cycles.find((cycle) => cycle.number === number + 1)?.openedAt ?? Number.POSITIVE_INFINITY;
  return payments.filter(({ receivedAt }) => receivedAt >= openedAt && receivedAt < end);
}
