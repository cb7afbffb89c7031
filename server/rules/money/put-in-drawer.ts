import { timestamp } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { payments } from '#core/db/tables/payments.ts';
import { cashSessionAt } from '#features/cash-register/data/index.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';

const shape = { ...pick(payments, 'id', 'branchId', 'originDeviceId', 'cashSessionId'), at: timestamp() };

/** The column that says when the cash changed hands. */
const times = [
  [payments, sql`m.received_at`],
  [expenses, sql`m.spent_at`],
] as const;

/**
 * Assigns cash to the session that was open in its branch when it changed hands. `which` selects payments and expenses
 * as `m`. The device may not have known that another one had opened or counted the cash register.
 *
 *     await putInDrawer(shop, sql`m.id = ${paymentId}`);
 */
export async function putInDrawer(shop: ShopWriter, which: Sql): Promise<void> {
  const { tx, tenantId } = shop;
  for (const [table, time] of times) {
    const cash = await tx.all(
      sql`SELECT m.id, m.branch_id, m.origin_device_id, m.cash_session_id, ${time} AS at
          FROM ${table} m LEFT JOIN ${cashSessions} s ON s.id = m.cash_session_id
          WHERE (${which}) AND ${liveRowsOf(tenantId, 'm')} AND m.method = 'cash'
            AND (m.cash_session_id IS NULL OR s.closed_at < ${time} OR s.branch_id IS NOT m.branch_id)`,
      shape,
    );
    for (const { id, branchId, originDeviceId, cashSessionId, at } of cash) {
      const place = { tenantId, branchId, deviceId: originDeviceId ?? '' };
      const right = await cashSessionAt(tx, place, at);
      if (right !== cashSessionId) await shop.update(table, id, { cashSessionId: right });
    }
  }
}
