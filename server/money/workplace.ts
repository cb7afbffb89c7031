import type { PaymentMethod } from '#core/codes/payments.ts';
import type { JsonObject } from '#core/data/json.ts';
import { optional } from '#core/data/json-fields.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { branches } from '#core/db/tables/branches.ts';
import { CashRegisterClosed, cashSessionForNow } from '#features/cash-register/data/index.ts';
import { type Member, ownDeviceIdOf } from '../accounts/member.ts';
import { Refusal } from '../http/refusal.ts';
import { shops } from '../store/server-tables.ts';
import type { ShopWriter } from '../store/shop-writer.ts';

/** The branch that a member works in: the one chosen on their device, or else their usual one. */
export async function workingBranch(
  { tx, tenantId }: ShopWriter,
  { branchIds, usualBranchId = null }: Member,
  body: JsonObject = {},
): Promise<string | null> {
  const chosen = optional(body, 'branch_id', 'text') ?? null;
  const isTheirs = branchIds.length === 0 ? sql`1` : sql`id IN ${branchIds}`;
  const branch = await tx.first(
    sql`SELECT * FROM ${branches} WHERE ${liveRowsOf(tenantId)} AND is_active AND ${isTheirs}
        ORDER BY id IS ${chosen} DESC, id IS ${usualBranchId} DESC, is_default DESC, name`,
    pick(branches, 'id'),
  );
  return branch?.id ?? null;
}

/** The open drawer that takes or gives this payment. Null for payments that are not cash. */
export async function drawerOf(
  { tx, tenantId }: ShopWriter,
  member: Member,
  method: PaymentMethod | null,
  branchId: string | null,
): Promise<string | null> {
  if (method !== 'cash') return null;
  try {
    return await cashSessionForNow(tx, { tenantId, branchId, deviceId: ownDeviceIdOf(member) });
  } catch (error) {
    throw error instanceof CashRegisterClosed ? new Refusal(409, 'cash_session_required') : error;
  }
}

export async function shopCurrency({ tx, tenantId }: { tx: Reader; tenantId: string }): Promise<string> {
  const shop = await tx.first(sql`SELECT * FROM ${shops} WHERE id = ${tenantId}`, pick(shops, 'currency'));
  return shop?.currency ?? 'DZD';
}
