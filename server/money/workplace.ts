import type { JsonObject } from '#core/data/json.ts';
import { optional } from '#core/data/json-fields.ts';
import { textOf } from '#core/data/json-values.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { branches } from '#core/db/tables/branches.ts';
import { CashRegisterClosed, whereBooked } from '#features/cash-register/data/index.ts';
import { type Member, ownDeviceIdOf } from '../accounts/member.ts';
import { Refusal } from '../http/refusal.ts';
import { shops } from '../store/server-tables.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { branchesHeldOn } from '../sync/rights/held-rights.ts';

/**
 * The branch that a member works in: the one chosen on their device, or else their usual one. Whoever was moved to another branch
 * still stands in the former one until their device hears of it.
 */
export async function workingBranch(
  { tx, tenantId, now }: ShopWriter,
  { branchIds, deviceId, usualBranchId = null }: Member,
  body: JsonObject = {},
): Promise<string | null> {
  const chosen = optional(body, 'branch_id', 'text') ?? null;
  const isAmong = (ids: readonly string[]) => (ids.length === 0 ? sql`1` : sql`id IN ${ids}`);
  const wasOffered = isAmong(await branchesHeldOn(tx, deviceId, now));
  const branch = await tx.first(
    sql`SELECT * FROM ${branches} WHERE ${liveRowsOf(tenantId)} AND is_active
          AND (${isAmong(branchIds)} OR (id = ${chosen} AND ${wasOffered}))
        ORDER BY id IS ${chosen} DESC, id IS ${usualBranchId} DESC, is_default DESC, name`,
    pick(branches, 'id'),
  );
  return branch?.id ?? null;
}

/** What a device says of the drawer whose cash went with an action, and that the server books itself. */
export interface ToldDrawer {
  /** Undefined if it is an earlier version of the app, which does not say. */
  readonly branchId: string | null | undefined;
  /** The session that the device took for open. */
  readonly cashSessionId: string | null;
}

export async function toldDrawer(shop: ShopWriter, member: Member, told: JsonObject): Promise<ToldDrawer> {
  return {
    branchId: textOf(told.branch_id) ? await workingBranch(shop, member, told) : undefined,
    cashSessionId: textOf(told.cash_session_id) ?? null,
  };
}

/** Where money is booked that a member takes or hands out by a request: see `whereBooked`. */
export async function whereBookedBy(
  member: Member,
  shop: ShopWriter,
  body: JsonObject,
  movement: Parameters<typeof whereBooked>[2],
): ReturnType<typeof whereBooked> {
  const { tx, tenantId } = shop;
  const branchId = await workingBranch(shop, member, body);
  try {
    return await whereBooked(tx, { tenantId, branchId, deviceId: ownDeviceIdOf(member) }, movement);
  } catch (error) {
    throw error instanceof CashRegisterClosed ? new Refusal(409, 'cash_session_required') : error;
  }
}

export async function shopCurrency({ tx, tenantId }: { tx: Reader; tenantId: string }): Promise<string> {
  const shop = await tx.first(sql`SELECT * FROM ${shops} WHERE id = ${tenantId}`, pick(shops, 'currency'));
  return shop?.currency ?? 'DZD';
}
