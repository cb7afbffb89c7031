import { liveRowsOf } from '#core/db/conditions.ts';
import type { Shaped } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';

const shape = pick(caseCycles, 'id', 'number', 'openedAt', 'closedAt');

/** A cycle lasts from the day that devices come in until they leave. A repair that comes back begins the next one. */
export type CaseCycle = Shaped<typeof shape>;

/** Newest first. */
export const caseCyclesProvider = queryOfCase('caseCycles', [], (read, { tenantId }, caseId) =>
  read.all(
    sql`SELECT * FROM ${caseCycles} WHERE case_id = ${caseId} AND ${liveRowsOf(tenantId)} ORDER BY number DESC`,
    shape,
  ),
);

/** The payments from the opening of a cycle until the opening of the next one. */
export function paymentsInCycle<P extends { readonly receivedAt: number }>(
  payments: readonly P[],
  { number, openedAt }: CaseCycle,
  cycles: readonly CaseCycle[],
): P[] {
  const end = cycles.find((cycle) => cycle.number === number + 1)?.openedAt ?? Number.POSITIVE_INFINITY;
  return payments.filter(({ receivedAt }) => receivedAt >= openedAt && receivedAt < end);
}
