import { sql } from '#core/db/sql.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { readTenantSettings, textSetting } from '#core/settings/tenant-settings.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';

/** The register whose drawer a member's cash comes from or goes to; nothing while it is closed. */
export async function openCashSessionId(
  shop: ShopWriter,
  { branchId, deviceId }: { branchId: string | null; deviceId: string },
): Promise<string | null> {
  const isPerDevice =
    textSetting(await readTenantSettings(shop.tx, shop.tenantId), 'cash.session_scope') === 'device';
  const open = await shop.find(
    cashSessions,
    sql`status = 'open' AND branch_id IS ${branchId} AND device_id IS ${isPerDevice ? deviceId : null}`,
  );
  return open.sort((a, b) => b.openedAt - a.openedAt)[0]?.id ?? null;
}
