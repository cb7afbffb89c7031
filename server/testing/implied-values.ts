import type { SyncedTable } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { noAnswer } from '#features/quotes/data/quote-actions.ts';

/** Whether a repair that comes back begins without it: somebody had written it for the last visit. */
export function isGoneOnceReopened(table: SyncedTable, field: string): boolean {
  return (
    table.name === cases.name &&
    ['promisedAt', 'estimatedPrice', 'extraFeeLines', 'extraFees'].includes(field)
  );
}

/** What somebody changes of a row without naming its columns: the server knows what a reopened quote is. */
export function impliedBy(table: SyncedTable, meta: object | undefined): object {
  return table.name === quotes.name && meta && 'reopen' in meta ? noAnswer : {};
}
