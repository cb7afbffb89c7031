import { sql } from '#core/db/sql.ts';
import { operations } from './server-tables.ts';
import type { ShopWriter } from './shop-writer.ts';

/** The server remembers each change that a device sent, and what it answered, with the words in it. */
export async function forgetWhatWasSent(
  { tx }: ShopWriter,
  rows: readonly { readonly id: string }[],
): Promise<void> {
  const ids = JSON.stringify(rows.map(({ id }) => id));
  const nothing = sql`json('{}')`;
  await tx.run(
    sql`UPDATE ${operations} SET operation = json_set(operation, '$.changes', ${nothing}),
          result = json_replace(result, '$.server_row', ${nothing}, '$.server_values', ${nothing})
        WHERE operation ->> 'entity_id' IN (SELECT value FROM json_each(${ids}))`,
  );
}
