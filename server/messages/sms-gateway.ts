import { integer } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { messages } from '#core/db/tables/messages.ts';
import { readTenantSettings, setting } from '#core/shop/tenant-settings.ts';
import { dayOf, startOfDay } from '#core/time/day.ts';
import { readZone } from '../rules/shop-zone.ts';

/** How many SMS a shop can send each month. */
const QUOTA = 100;

const gatewaySetting = setting('messages.gateway_sms', false);

/** Whether the server sends SMS for a shop, and how many are left this month. */
export async function readGateway(read: Reader, tenantId: string, now: number) {
  const zone = await readZone({ tx: read, tenantId });
  const monthStart = startOfDay(`${dayOf(now, zone).slice(0, 8)}01`, zone);
  const sent = await read.first(
    sql`SELECT COALESCE(sum(segments), 0) AS used FROM ${messages}
        WHERE tenant_id = ${tenantId} AND transport = 'gateway_sms' AND sent_at >= ${monthStart}`,
    { used: integer() },
  );
  const used = sent?.used ?? 0;
  const enabled = gatewaySetting.of(await readTenantSettings(read, tenantId));
  return { eligible: true, enabled, quota: QUOTA, used, remaining: Math.max(0, QUOTA - used) };
}
