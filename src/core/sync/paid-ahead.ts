import type { Writer } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { openStates } from './outbox.ts';

// Buying a used device, or taking one back, moves cash: an expense that the server books itself when it hears of it. The
// device writes the same expense ahead, under an id that the operation names.

/** Selects the expenses that these operations have written ahead, as `id`: ``expensesOf(sql`state = 'pending'`)``. */
export function expensesOf(operations: Sql): Sql {
  const named = sql`coalesce(changes ->> 'expense_id', meta ->> 'refund_expense_id')`;
  return sql`SELECT ${named} AS id FROM ${outboxOps}
             WHERE entity = ${usedDevices.name} AND ${named} IS NOT NULL AND (${operations})`;
}

/** Deletes the expenses that refused operations had written ahead. One that the server has booked has a version, and stays. */
export function takeBackExpenses(write: Writer, opIds: readonly string[]): Promise<number> {
  return write.run(
    sql`DELETE FROM ${expenses} WHERE sync_version = 0 AND id IN (${expensesOf(sql`op_id IN ${opIds}`)})`,
  );
}

/**
 * Selects, like payments, the cash that was handed out of a session for cancelled repairs, and that the server has yet to hear of. It
 * books the refunds, so the device has no rows of them until then.
 */
export function unheardRefunds(cashSessionId: string): Sql {
  const cash = sql`meta -> 'cancel' -> 'money_back' ->> 'cash'`;
  return sql`SELECT 'refund' AS type, -(${cash}) AS amount, 0 AS stamp_duty_amount, client_ts AS received_at FROM ${outboxOps}
             WHERE entity = ${cases.name} AND state IN ${openStates}
               AND meta -> 'cancel' ->> 'cash_session_id' = ${cashSessionId} AND ${cash} > 0`;
}
