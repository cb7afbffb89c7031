import { sumOf } from '#core/data/group-by.ts';
import { boolean, money, nullable, string, timestamp, uuid } from '#core/db/column.ts';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { payments } from '#core/db/tables/payments.ts';

type Session = Row<typeof cashSessions>;

/** The branch where a device was at a given time, whatever it and the server wrote. Null in a shop without branches. */
export type WhereWas = (deviceId: string | null, at: number) => string | null;

const shape = {
  id: string(),
  deviceId: nullable(uuid()),
  at: timestamp(),
  amount: money(),
  sessionId: nullable(uuid()),
  isExpense: boolean(),
  changedAt: timestamp(),
  /** Where the server booked it by itself, as nobody had known of the payment that it gives back. */
  givenBackIn: nullable(uuid()),
};

/**
 * Drawers that held something else at their count than their report expects: cash was booked in another drawer than that of the
 * branch where somebody took it or handed it out, in another session, or in none although one was open.
 */
export async function misplacedCash(database: Database, whereWas: WhereWas): Promise<string[]> {
  const moved = await database.all(
    sql`SELECT id, origin_device_id AS device_id, received_at AS at, amount + stamp_duty_amount AS amount,
          cash_session_id AS session_id, 0 AS is_expense, updated_at AS changed_at,
          iif(created_by IS NULL, branch_id, NULL) AS given_back_in
        FROM ${payments} WHERE method = 'cash' AND deleted_at IS NULL
        UNION ALL
        SELECT id, origin_device_id, spent_at, -amount, cash_session_id, 1, updated_at, NULL
        FROM ${expenses} WHERE method = 'cash' AND deleted_at IS NULL AND voided_at IS NULL`,
    shape,
  );
  const sessions = await database.all(sql`SELECT * FROM ${cashSessions} ORDER BY opened_at`, cashSessions);
  const unassigned = await database.all(
    sql`SELECT p.* FROM ${payments} p WHERE p.method = 'cash' AND p.deleted_at IS NULL AND p.cash_session_id IS NULL
          AND EXISTS (SELECT 1 FROM ${cashSessions} o
            WHERE o.branch_id IS p.branch_id AND (o.device_id IS NULL OR o.device_id = p.origin_device_id)
              AND p.received_at BETWEEN o.opened_at AND coalesce(o.closed_at, p.received_at))`,
    payments,
  );
  const faults = unassigned.map((payment) => `in no drawer: ${JSON.stringify(payment)}`);
  for (const session of sessions) {
    const { id, openedAt, closedAt, openingFloat, expectedCash } = session;
    const register = sessions.filter((other) => isOfSameRegister(session, other));
    const others = register.filter((other) => other !== session);
    const isShared = others.some((other) => overlap(session, other));
    if (closedAt === null || isShared) continue;
    const lastCount = Math.max(
      0,
      ...others.map((other) => other.closedAt ?? 0).filter((at) => at < openedAt),
    );
    const held = moved.filter(({ deviceId, at, sessionId, isExpense, changedAt, givenBackIn }) => {
      // An expense that turns out to have been paid in cash is in the session of that moment, if there is one.
      if (isExpense && sessionId !== null) return sessionId === id && at <= closedAt;
      if (isExpense && changedAt > closedAt) return false;
      const isHere = (givenBackIn ?? whereWas(deviceId, at)) === session.branchId;
      // What a lost device had not sent comes from the one that takes its place.
      const isOfLost = sessionId === id && deviceId?.startsWith(`${session.deviceId}+`);
      const isOwn = session.deviceId === null || session.deviceId === deviceId || isOfLost;
      // What was in the drawer of the lost device stays there.
      const taken = sessions.find((other) => other.id === sessionId);
      const ofLost = taken !== undefined && session.deviceId?.startsWith(`${taken.deviceId}+`);
      const isInLost = ofLost && at <= (taken.closedAt ?? at);
      // Between two sessions, only those have a drawer who took the last one for open.
      const from = sessionId === null ? openedAt : lastCount + 1;
      return isHere && isOwn && !isInLost && at >= from && at <= closedAt;
    });
    const inDrawer = (openingFloat ?? 0) + sumOf(held, ({ amount }) => amount);
    if (inDrawer !== expectedCash) {
      faults.push(
        `drawer of ${session.number}: ${inDrawer}, not ${expectedCash}, by ${JSON.stringify(held)}`,
      );
    }
  }
  return faults;
}

const isOfSameRegister = (one: Session, other: Session) =>
  one.branchId === other.branchId && (one.deviceId ?? other.deviceId) === (other.deviceId ?? one.deviceId);

/** Two devices without a connection can both open the register. Then each session has a part of the cash. */
const overlap = (one: Session, other: Session) =>
  one.openedAt <= (other.closedAt ?? one.openedAt) && other.openedAt <= (one.closedAt ?? other.openedAt);
