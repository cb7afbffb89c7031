import type { Writer } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';

// The money that changes hands with a used device is an expense that the server makes itself, when it takes the purchase or
// the return. The device that sends it has written the same ahead, under the id that the operation names.

/** Selects those expenses by their operations, as `id`: ``expensesOf(sql`state = 'pending'`)``. */
export function expensesOf(operations: Sql): Sql {
  const named = sql`coalesce(changes ->> 'expense_id', meta ->> 'refund_expense_id')`;
  return sql`SELECT ${named} AS id FROM ${outboxOps}
             WHERE entity = ${usedDevices.name} AND ${named} IS NOT NULL AND (${operations})`;
}

/** Takes them back with operations that the server did not take: what it has made has a version. */
export function takeBackExpenses(write: Writer, opIds: readonly string[]): Promise<number> {
  return write.run(
    sql`DELETE FROM ${expenses} WHERE sync_version = 0 AND id IN (${expensesOf(sql`op_id IN ${opIds}`)})`,
  );
}
