import { isoText } from '#core/data/json-values.ts';
import { integer, nullable } from '#core/db/column.ts';
import { outer } from '#core/db/rows.ts';
import { columnsOf, every, type Sql, sql } from '#core/db/sql.ts';
import { devices } from '#core/db/tables/devices.ts';
import { users } from '#core/db/tables/users.ts';
import type { ServerContext } from '../../context.ts';
import { deviceMembers, deviceVisits, operations, sessions } from '../../store/server-tables.ts';
import type { Member } from '../member.ts';

/** The most devices in one answer. */
export const DEVICE_PAGE = 100;

/** Devices that are signed in, or were shut out and have not come back. */
export function isInUse(now: number): Sql {
  return sql`(device.revoked_at IS NOT NULL OR device.id IN
              (SELECT device_id FROM ${sessions} WHERE refresh_expires_at > ${now}))`;
}

/** Devices on which this member has ever signed in. Several members share the one on the counter. */
export function usedBy(userId: string): Sql {
  return sql`device.id IN (SELECT device_id FROM ${deviceMembers} WHERE user_id = ${userId})`;
}

/** The shop's devices as the app lists them for a member. */
export async function listDevices({ database, now }: ServerContext, member: Member, where: Sql) {
  const rows = await database.all(
    sql`SELECT ${columnsOf(devices, 'device')}, ${columnsOf(users, 'user')}, ${columnsOf(deviceVisits, 'visit')},
               refused.count AS refused
        FROM ${devices} device
        LEFT JOIN ${users} user ON user.id = device.user_id
        LEFT JOIN ${deviceVisits} visit ON visit.device_id = device.id
        LEFT JOIN (SELECT device_id, count(*) AS count FROM ${operations}
                   WHERE status IN ('rejected', 'conflict') GROUP BY device_id) refused
          ON refused.device_id = device.id
        WHERE ${every(sql`device.tenant_id = ${member.tenantId}`, isInUse(now()), where)}
        ORDER BY device.id LIMIT ${DEVICE_PAGE}`,
    { device: devices, user: outer(users), visit: outer(deviceVisits), refused: nullable(integer()) },
  );
  return rows.map(({ device, user, visit, refused }) => ({
    id: device.id,
    name: device.name,
    platform: device.platform,
    device_code: device.deviceCode,
    model: device.model,
    app_version: device.appVersion,
    user: user && { name: user.name },
    is_shared_counter: device.isSharedCounter,
    is_current: device.id === member.deviceId,
    last_seen_at: isoText(Math.max(device.lastSeenAt ?? 0, visit?.syncedAt ?? 0) || null),
    last_sync_at: isoText(visit?.syncedAt),
    // Changes that the shop refused and somebody still has to settle. The server cannot know of changes that were never
    // sent.
    pending_ops_reported: refused ?? 0,
    revoked_at: isoText(device.revokedAt),
  }));
}
