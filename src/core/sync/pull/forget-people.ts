import type { Transaction } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';

const forgotten = sql`SELECT id FROM ${customers} WHERE anonymized_at IS NOT NULL`;

/** Removes what only this device still knows of anonymised customers: their deleted numbers, and what it told the server. */
export async function forgetPeople(tx: Transaction): Promise<void> {
  await tx.batch([
    sql`DELETE FROM ${customerPhones} WHERE customer_id IN (${forgotten}) AND deleted_at IS NOT NULL`,
    sql`DELETE FROM ${outboxOps} WHERE state = 'applied'
        AND (entity_id IN (${forgotten}) OR json_extract(changes, '$.customer_id') IN (${forgotten}))`,
  ]);
}
