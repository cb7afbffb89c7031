import { type CaseStatus, openStatuses } from '#core/codes/cases.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { type CaseSummary, daysSince } from './case-summary.ts';

/** Statuses in which the shop still has work to do. A device that waits for its owner is never late. */
export const unfinishedStatuses: readonly CaseStatus[] = openStatuses.filter(
  (status) => status !== 'ready_for_pickup' && status !== 'quote_refused',
);

/** By how many days a repair is late, 1 as soon as the promised time has passed; undefined while it is not late. */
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
