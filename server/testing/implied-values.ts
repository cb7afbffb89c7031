import type { SyncedTable } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { noAnswer } from '#features/quotes/data/quote-actions.ts';

/** Whether a field is empty again when a repair is reopened, because it was written for the earlier visit. */
export function isGoneOnceReopened(table: SyncedTable, field: string): boolean {
  return (
    table.name === cases.name &&
    ['promisedAt', 'estimatedPrice', 'extraFeeLines', 'extraFees'].includes(field)
  );
}

/**
 * Values that an operation changes without naming them. For example, the server knows which fields of a reopened quote
 * to clear.
 */
export function impliedBy(table: SyncedTable, meta: object | undefined): object {
  return table.name === quotes.name && meta && 'reopen' in meta ? noAnswer : {};
}
