/*
 * Clears ended outbox operations about erased people. The page only tells whether to look; which
 * people are meant is read from the local tables. So this has to run after the page's rows are
 * stored, and before evictRows removes rows that lead to a customer.
 */
import type { Transaction } from '#core/db/database.ts';
import { syncedTables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { endedStates } from '../outbox.ts';
import type { PullPage } from '../sync-messages.ts';

const customersForgotten = sql`SELECT id FROM ${customers} WHERE anonymized_at IS NOT NULL`;
const sellersForgotten = sql`SELECT id FROM ${usedDevices} WHERE seller_data_purged_at IS NOT NULL`;

/** Removes what finished operations on this device still tell of customers and sellers whose data the shop has erased. */
export async function forgetPeople(tx: Transaction, { changes }: Pick<PullPage, 'changes'>): Promise<void> {
  // Operations that have not ended are left alone, whomever they concern.
  const isOver = sql`state IN ${endedStates}`;
  if (changes[customers.name]?.some((row) => row.anonymized_at)) {
    // An operation on a payment or a sale carries that row's id, not the customer's, so it has to
    // be found through the table's customer_id.
    const theirs = syncedTables.filter(({ columns }) => 'customerId' in columns);
    await tx.batch([
      sql`DELETE FROM ${outboxOps} WHERE ${isOver} AND entity_id IN (${customersForgotten})`,
      ...theirs.map(
        (table) =>
          sql`DELETE FROM ${outboxOps} WHERE ${isOver} AND entity = ${table.name}
              AND entity_id IN (SELECT id FROM ${table} WHERE customer_id IN (${customersForgotten}))`,
      ),
    ]);
  }
  if (changes[usedDevices.name]?.some((row) => row.seller_data_purged_at)) {
    await tx.run(sql`DELETE FROM ${outboxOps} WHERE ${isOver} AND entity_id IN (${sellersForgotten})`);
  }
}
