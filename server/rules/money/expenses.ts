import { isJsonObject } from '#core/data/json.ts';
import { textOf } from '#core/data/json-values.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { cashSessionAt } from '#features/cash-register/data/index.ts';
import type { Step } from '../../sync/apply-operation.ts';
import { Conflict } from '../../sync/conflict.ts';
import { madeAtOf } from '../../sync/server-time.ts';
import { putInDrawer } from './put-in-drawer.ts';
import { wasCounted } from './was-counted.ts';

/**
 * Voids or changes an expense. A voided one stays in the books with its reason. Once its cash register was counted, it
 * cannot change.
 */
export const expenseStep: Step = async (shop, operation, _, before) => {
  const { op, entity_id: id, device_id: deviceId, meta } = operation;
  const known = before as Row<typeof expenses> | undefined;
  if (known && (await wasCounted(shop, { ...known, at: known.spentAt }, operation)))
    throw new Conflict('expense_locked');
  if (op === 'update' && known && known.voidedAt !== null) throw new Conflict('expense_locked');
  if (op === 'create') await putInDrawer(shop, sql`m.id = ${id}`);
  if (op === 'update' && known?.method !== 'cash') {
    const expense = (await shop.read(expenses, id))!;
    await shop.updateIfChanged(expenses, expense, { cashSessionId: await drawerOf(expense) });
  }
  if (op !== 'delete' || !isJsonObject(meta?.void)) return;
  if (known?.voidedAt !== null) return;
  const voidReason = textOf(meta.void.reason) ?? null;
  await shop.update(expenses, id, { voidedAt: madeAtOf(operation, shop), voidReason });

  /**
   * The session that the cash came from. If an expense turns out to have been paid in cash, its device may not know
   * that session.
   */
  async function drawerOf(expense: Row<typeof expenses>): Promise<string | null> {
    const { method, cashSessionId, branchId, originDeviceId, spentAt: at } = expense;
    if (method !== 'cash') return null;
    if (cashSessionId !== null && !(await wasCounted(shop, { cashSessionId, at }, operation)))
      return cashSessionId;
    const place = { tenantId: shop.tenantId, branchId, deviceId: originDeviceId ?? deviceId };
    return cashSessionAt(shop.tx, place, madeAtOf(operation, shop));
  }
};
