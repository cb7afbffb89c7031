import { type CaseStatus, openStatuses } from '#core/codes/cases.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { type CaseSummary, daysSince } from './case-summary.ts';

/** Work is still to be done: a device that waits for its owner is never late. */
export const unfinishedStatuses: readonly CaseStatus[] = openStatuses.filter(
  (status) => status !== 'ready_for_pickup' && status !== 'quote_refused',
);

/**
 * For how many days a repair has been late, or nothing while it is not. The first one counts from its beginning. What was
 * promised for an earlier cycle is gone from the repair.
 */
export function daysLate(
  { status, promisedAt }: Pick<CaseSummary, 'status' | 'promisedAt'>,
  now: number,
): number | undefined {
  if (promisedAt === null || promisedAt >= now || !unfinishedStatuses.includes(status)) return undefined;
  return Math.max(1, daysSince(promisedAt, now));
}

/** Whether a repair `c` is late, as a condition of a query. */
export function lateAt(now: number): Sql {
  return sql`c.promised_at < ${now} AND c.status IN ${unfinishedStatuses}`;
}
