import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { payments } from '#core/db/tables/payments.ts';

/** Cash that belongs to no session of the cash register, or to one that was counted before it came in. */
export async function misplacedCash(database: Database): Promise<string[]> {
  const misplaced = await database.all(
    sql`SELECT p.* FROM ${payments} p LEFT JOIN ${cashSessions} s ON s.id = p.cash_session_id
        WHERE p.method = 'cash' AND p.deleted_at IS NULL AND (s.closed_at < p.received_at
          OR p.cash_session_id IS NULL AND EXISTS (SELECT 1 FROM ${cashSessions} o
            WHERE o.branch_id IS p.branch_id AND p.received_at BETWEEN o.opened_at AND coalesce(o.closed_at, p.received_at)))`,
    payments,
  );
  return misplaced.map((payment) => `misplaced cash: ${JSON.stringify(payment)}`);
}
