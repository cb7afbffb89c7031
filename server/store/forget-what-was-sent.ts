/*
 * Blanks the contents of logged operations on the given rows while keeping the log entries
 * themselves.
 */
import { sql } from '#core/db/sql.ts';
import { operations } from './server-tables.ts';
import type { ShopWriter } from './shop-writer.ts';

/** Removes personal texts from the log of changes that devices sent. */
export async function forgetWhatWasSent(
  { tx }: ShopWriter,
  rows: readonly { readonly id: string }[],
): Promise<void> {
  const ids = JSON.stringify(rows.map(({ id }) => id));
  // `json()` makes this an object; a plain '{}' would be stored as a string. `json_replace` skips
  // paths that are absent.
  const nothing = sql`json('{}')`;
  await tx.run(
    sql`UPDATE ${operations} SET operation = json_replace(operation, '$.changes', ${nothing}, '$.meta', ${nothing}),
          result = json_replace(result, '$.server_row', ${nothing}, '$.server_values', ${nothing})
        WHERE operation ->> 'entity_id' IN (SELECT value FROM json_each(${ids}))`,
  );
}
