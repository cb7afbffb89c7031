import { ExplainedError } from '#core/l10n/explained-error.ts';
import type { Text } from '#core/l10n/text.ts';

/** The record that somebody works on is gone: another device may have deleted it. */
export class RowMissing extends ExplainedError {
  override name = 'RowMissing';
  readonly table: string;

  constructor(
    table: { readonly name: string },
    id: string,
    words: Text | 'errors.not_found' = 'errors.not_found',
  ) {
    super(`RowMissing: ${table.name} ${id}`, words);
    this.table = table.name;
  }
}

/** Whether the error says that a row of this table is gone: `isMissing(error, customers)`. */
export function isMissing(error: unknown, table: { readonly name: string }): error is RowMissing {
  return error instanceof RowMissing && error.table === table.name;
}
