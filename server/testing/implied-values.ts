import type { SyncedTable } from '#core/db/table.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { noAnswer } from '#features/quotes/data/quote-actions.ts';

/** What somebody changes of a row without naming its columns: the server knows what a reopened quote is. */
export function impliedBy(table: SyncedTable, meta: object | undefined): object {
  return table.name === quotes.name && meta && 'reopen' in meta ? noAnswer : {};
}
