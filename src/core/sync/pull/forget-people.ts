import type { Transaction } from '#core/db/database.ts';
import { syncedTables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';

const forgotten = sql`SELECT id FROM ${customers} WHERE anonymized_at IS NOT NULL`;

/** Removes what only this device still knows of anonymised customers: what it told the server of them. */
export async function forgetPeople(tx: Transaction): Promise<void> {
  const theirs = syncedTables.filter(({ columns }) => 'customerId' in columns);
  await tx.batch([
    sql`DELETE FROM ${outboxOps} WHERE state = 'applied' AND entity_id IN (${forgotten})`,
    ...theirs.map(
      (table) =>
        sql`DELETE FROM ${outboxOps} WHERE state = 'applied' AND entity = ${table.name}
            AND entity_id IN (SELECT id FROM ${table} WHERE customer_id IN (${forgotten}))`,
    ),
  ]);
}
