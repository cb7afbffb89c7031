import type { PaymentMethod } from '#core/codes/payments.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { branches } from '#core/db/tables/branches.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import {
  CashRegisterClosed,
  cashSessionForNow,
} from '#features/cash-register/data/sessions/open-cash-session.ts';
import type { Member } from '../accounts/member.ts';
import { Refusal } from '../http/refusal.ts';
import { shops } from '../store/server-tables.ts';
import type { ShopWriter } from '../store/shop-writer.ts';

/** Where a member takes money: at the register that was opened on their device, or by them, or where they usually work. */
export async function workingBranch(
  { tx, tenantId }: ShopWriter,
  { userId, deviceId, branchIds }: Member,
): Promise<string | null> {
  const register = await tx.first(
    sql`SELECT * FROM ${cashSessions}
        WHERE ${liveRowsOf(tenantId)} AND status = 'open' AND (origin_device_id = ${deviceId} OR opened_by = ${userId})
        ORDER BY origin_device_id = ${deviceId} DESC, opened_at DESC`,
    pick(cashSessions, 'branchId'),
  );
  if (register?.branchId) return register.branchId;
  const usual = branchIds[0];
  const branch = await tx.first(
    sql`SELECT * FROM ${branches} WHERE ${liveRowsOf(tenantId)} AND is_active
        ORDER BY id IS ${usual ?? null} DESC, is_default DESC, name`,
    pick(branches, 'id'),
  );
  return branch?.id ?? null;
}

/** The drawer that cash comes from or goes into. */
export async function drawerOf(
  { tx, tenantId }: ShopWriter,
  { deviceId }: Member,
  method: PaymentMethod | null,
  branchId: string | null,
): Promise<string | null> {
  if (method !== 'cash') return null;
  try {
    return await cashSessionForNow(tx, { tenantId, branchId, deviceId });
  } catch (error) {
    throw error instanceof CashRegisterClosed ? new Refusal(409, 'cash_session_required') : error;
  }
}

export async function shopCurrency({ tx, tenantId }: ShopWriter): Promise<string> {
  const shop = await tx.first(sql`SELECT * FROM ${shops} WHERE id = ${tenantId}`, pick(shops, 'currency'));
  return shop?.currency ?? 'DZD';
}
