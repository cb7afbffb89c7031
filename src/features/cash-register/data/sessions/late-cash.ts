import { money } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader, Writer } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { payments } from '#core/db/tables/payments.ts';
import { queryOfWorkplace } from '#core/shop/shop-query.ts';
import { type CashPlace, ofRegister, registerDevice } from './open-cash-session.ts';

/**
 * The cash that came into the drawer since the last count, on a device that still took the register for open. It belongs to the
 * session that is opened next.
 */
export const lateCashProvider = queryOfWorkplace('lateCash', 0, readLateCash);

export async function readLateCash(read: Reader, place: CashPlace): Promise<number> {
  const owner = await registerDevice(read, place);
  const late = await read.first(
    sql`SELECT
          (SELECT coalesce(sum(amount + stamp_duty_amount), 0) FROM ${payments}
            WHERE ${isLate(place, owner, sql`received_at`)})
        - (SELECT coalesce(sum(amount), 0) FROM ${expenses}
            WHERE ${isLate(place, owner, sql`spent_at`)} AND voided_at IS NULL) AS amount`,
    { amount: money() },
  );
  return late?.amount ?? 0;
}

/** Puts that cash into the session that is being opened, as the server will. */
export async function takeLateCash(tx: Writer, place: CashPlace, sessionId: string): Promise<void> {
  const owner = await registerDevice(tx, place);
  await tx.batch([
    sql`UPDATE ${payments} SET cash_session_id = ${sessionId} WHERE ${isLate(place, owner, sql`received_at`)}`,
    sql`UPDATE ${expenses} SET cash_session_id = ${sessionId} WHERE ${isLate(place, owner, sql`spent_at`)}`,
  ]);
}

/** Where each device has a register by now, the cash of another one waits for that device's own, though they once shared one. */
function isLate(place: CashPlace, owner: string | null, at: Sql): Sql {
  const isOwn = owner === null ? sql`1` : sql`origin_device_id = ${owner}`;
  const counted = sql`${cashSessions} WHERE ${ofRegister(place)} AND status = 'closed'`;
  return sql`${notDeleted()} AND ${isOwn} AND ${at} > (SELECT max(closed_at) FROM ${counted}) AND cash_session_id IN (SELECT id FROM ${counted})`;
}
