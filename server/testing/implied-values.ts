import type { SyncedTable } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { statusTimes } from '#features/cases/data/workflow/status-times.ts';
import { noAnswer } from '#features/quotes/data/quote-actions.ts';

const begunAnew: Readonly<Record<string, unknown>> = statusTimes('pending', 0, null);

/** Whether a field begins anew when a repair is reopened, because it was written for the earlier visit. */
export function isGoneOnceReopened(table: SyncedTable, field: string): boolean {
  return table.name === cases.name && field in begunAnew;
}

/** Whether a repair has in such a field what it begins with. */
export function isBegunAnew(field: string, value: unknown): boolean {
  return begunAnew[field] === value;
}

/**
 * Values that an operation changes without naming them. For example, the server knows which fields of a reopened quote
 * to clear.
 */
export function impliedBy(table: SyncedTable, meta: object | undefined): object {
  return table.name === quotes.name && meta && 'reopen' in meta ? noAnswer : {};
}
