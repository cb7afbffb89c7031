import { boolean, timestamp } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { payments } from '#core/db/tables/payments.ts';
import { WRONG_CLOCK_MS } from '#core/sync/clock-change.ts';
import { cashSessionAfter, cashSessionAt } from '#features/cash-register/data/index.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';

const shape = {
  ...pick(payments, 'id', 'branchId', 'originDeviceId', 'cashSessionId'),
  at: timestamp(),
  isLate: boolean(),
};

/**
 * The column that says when the cash changed hands, and whether that was outside of its session. Whoever names a session knew that it
 * was open, also if their clock is a few seconds behind. An expense can turn out later to have been paid in cash: then it is in the
 * session of that moment.
 */
const times = [
  [
    payments,
    sql`m.received_at`,
    sql`m.received_at NOT BETWEEN s.opened_at - ${WRONG_CLOCK_MS} AND coalesce(s.closed_at, m.received_at)`,
  ],
  [expenses, sql`m.spent_at`, sql`m.spent_at > s.closed_at`],
] as const;

/**
 * Assigns cash to the session that was open in its branch when it changed hands. `which` selects payments and expenses
 * as `m`, with their session `s`. The device may not have known that another one had opened or counted the cash register. What
 * came in after the count belongs to the next session. Until that is opened, it names the counted one, whose report leaves it out.
 *
 *     await putInDrawer(shop, sql`m.id = ${paymentId}`);
 */
export async function putInDrawer(shop: ShopWriter, which: Sql): Promise<void> {
  const { tx, tenantId } = shop;
  for (const [table, time, isOutside] of times) {
    const cash = await tx.all(
      sql`SELECT m.id, m.branch_id, m.origin_device_id, m.cash_session_id, ${time} AS at,
            s.branch_id IS m.branch_id AND s.id IS NOT NULL AS is_late
          FROM ${table} m LEFT JOIN ${cashSessions} s ON s.id = m.cash_session_id
          WHERE (${which}) AND ${liveRowsOf(tenantId, 'm')} AND m.method = 'cash'
            AND (s.id IS NULL OR ${isOutside} OR s.branch_id IS NOT m.branch_id)`,
      shape,
    );
    for (const { id, branchId, originDeviceId, cashSessionId, at, isLate } of cash) {
      const place = { tenantId, branchId, deviceId: originDeviceId ?? '' };
      const next = async () => (isLate ? ((await cashSessionAfter(tx, place, at)) ?? cashSessionId) : null);
      const right = (await cashSessionAt(tx, place, at)) ?? (await next());
      if (right !== cashSessionId) await shop.update(table, id, { cashSessionId: right });
    }
  }
}
