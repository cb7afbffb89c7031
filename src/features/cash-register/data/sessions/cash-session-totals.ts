import { sumOf } from '#core/data/group-by.ts';
import { integer, money, string } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { payments } from '#core/db/tables/payments.ts';
import { withoutSample } from '#core/db/without-sample.ts';
import { unheardRefunds } from '#core/sync/paid-ahead.ts';

type Session = Pick<
  Row<typeof cashSessions>,
  'id' | 'tenantId' | 'branchId' | 'deviceId' | 'openedAt' | 'openingFloat' | 'closedAt'
>;

/** The money of a cash session, in centimes. Cash includes stamp duty, since that is in the drawer, too. */
export interface CashSessionTotals {
  readonly openingFloat: number;
  /** Includes refunded expenses, such as a used device that its seller has taken back. */
  readonly cashIn: number;
  readonly cashOut: number;
  readonly expectedCash: number;
  /** What came in before the session was opened, but after the last count. */
  readonly lateCash: number;
  readonly cashExpenses: number;
  readonly cashExpenseCount: number;
  readonly stampDutyTotal: number;
  /** The payments by method, without stamp duty. */
  readonly totalsByMethod: Readonly<Record<string, number>>;
  /** The payments by type, with their stamp duty. A type whose payments came in and went out stands there twice. */
  readonly byType: readonly CashOfType[];
}

interface CashOfType {
  readonly type: string;
  readonly count: number;
  readonly amount: number;
  /** The stamp duty in the amount. */
  readonly stampDuty: number;
}

/** Adds up the cash of a session, and the other payments that were taken while it was open. */
export function readCashSessionTotals(
  read: Reader,
  session: Session,
  until?: number,
): Promise<CashSessionTotals> {
  return addUp(read, session, until, sql`UNION ALL ${unheardRefunds(session.id)}`);
}

/** The same on the server, which has booked all that it has heard of. */
export function readBookedTotals(read: Reader, session: Session): Promise<CashSessionTotals> {
  return addUp(read, session);
}

async function addUp(
  reader: Reader,
  session: Session,
  until = session.closedAt ?? Number.MAX_SAFE_INTEGER,
  andUnheard = sql``,
): Promise<CashSessionTotals> {
  const read = withoutSample(reader);
  // What came in after the count waits here for the next session.
  const counted = session.closedAt ?? Number.MAX_SAFE_INTEGER;
  const ofSession = sql`cash_session_id = ${session.id} AND ${notDeleted()}`;
  const cash = await read.all(
    sql`SELECT type, count(*) AS count, sum(amount + stamp_duty_amount) AS amount, sum(stamp_duty_amount) AS stamp_duty,
          sum(iif(received_at < ${session.openedAt}, amount + stamp_duty_amount, 0)) AS late
        FROM (SELECT type, amount, stamp_duty_amount, received_at FROM ${payments}
              WHERE ${ofSession} AND received_at <= ${counted} ${andUnheard})
        GROUP BY type, amount < 0 ORDER BY type, amount < 0`,
    { type: string(), count: integer(), amount: money(), stampDuty: money(), late: money() },
  );
  const spent = (await read.first(
    sql`SELECT count(iif(amount < 0, NULL, 1)) AS count, coalesce(sum(max(0, amount)), 0) AS amount,
          coalesce(sum(max(0, -amount)), 0) AS came_back
        FROM ${expenses} WHERE ${ofSession} AND spent_at <= ${counted} AND method = 'cash' AND voided_at IS NULL`,
    { count: integer(), amount: money(), cameBack: money() },
  ))!;
  const { tenantId, branchId, deviceId, openedAt } = session;
  // Two devices without a connection can both open the register. Then a payment by card counts in the later session
  // only.
  const isOfLater = sql`EXISTS (SELECT 1 FROM ${cashSessions} later
    WHERE later.tenant_id = ${tenantId} AND later.branch_id IS ${branchId} AND later.device_id IS ${deviceId}
      AND later.opened_at > ${openedAt} AND received_at BETWEEN later.opened_at AND coalesce(later.closed_at, received_at))`;
  const others = await read.all(
    sql`SELECT method, sum(amount) AS amount FROM ${payments}
        WHERE tenant_id = ${tenantId} AND ${notDeleted()} AND method NOT IN ('cash', 'customer_credit')
          AND received_at BETWEEN ${openedAt} AND ${until} AND (branch_id = ${branchId} OR branch_id IS NULL)
          AND (${deviceId} IS NULL OR origin_device_id = ${deviceId}) AND NOT ${isOfLater}
        GROUP BY method`,
    { method: string(), amount: money() },
  );

  const stampDutyTotal = sumOf(cash, ({ stampDuty }) => stampDuty);
  const byMethod = others.map(({ method, amount }) => [method, amount] as const);
  if (cash.length > 0) byMethod.push(['cash', sumOf(cash, ({ amount }) => amount) - stampDutyTotal]);
  const openingFloat = session.openingFloat ?? 0;
  const cashIn = spent.cameBack + sumOf(cash, ({ amount }) => Math.max(0, amount));
  const cashOut = spent.amount + sumOf(cash, ({ amount }) => Math.max(0, -amount));
  return {
    openingFloat,
    cashIn,
    cashOut,
    expectedCash: openingFloat + cashIn - cashOut,
    lateCash: sumOf(cash, ({ late }) => late),
    cashExpenses: spent.amount,
    cashExpenseCount: spent.count,
    stampDutyTotal,
    totalsByMethod: Object.fromEntries(byMethod.sort(([a], [b]) => (a < b ? -1 : 1))),
    byType: cash,
  };
}
