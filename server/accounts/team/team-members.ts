import { isoText } from '#core/data/json-values.ts';
import { integer, nullable, timestamp, uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { branches } from '#core/db/tables/branches.ts';
import { devices } from '#core/db/tables/devices.ts';
import type { ServerContext } from '../../context.ts';
import { deviceMembers, deviceVisits } from '../../store/server-tables.ts';
import { roleSummary } from '../roles/role-object.ts';
import { isInUse } from '../sessions/list-devices.ts';
import { placesOf, type StaffMember, staffWhere } from '../staff.ts';

/**
 * Whether the member can still be shown. Of a deleted account only an empty row is left, for the repairs that refer to
 * it.
 */
export function isKnown({ user }: StaffMember): boolean {
  return user.phone !== '';
}

/** The shop's staff as the app lists them for managers, by name. */
export async function teamMembers(
  { database, now }: ServerContext,
  tenantId: string,
  which: Sql | undefined = undefined,
) {
  const staff = await staffWhere(database, every(sql`shop.id = ${tenantId}`, which));
  const places = await shopBranches(database, tenantId);
  const used = new Map((await devicesByMember(database, tenantId, now())).map((one) => [one.userId, one]));
  const members = staff.filter(isKnown).map((one) => {
    const { user, role } = one;
    const branchIds = placesOf(one);
    const own = places.filter(({ id }) => branchIds.includes(id));
    const seenAt = Math.max(user.lastActivityAt ?? 0, used.get(user.id)?.seenAt ?? 0);
    return {
      id: user.id,
      name: user.name,
      phone: user.phone,
      email: user.email,
      status: user.status,
      is_owner: user.isOwner,
      locale: user.locale,
      role: roleSummary(role),
      branch: own[0] ?? null,
      branches: own,
      invited_at: isoText(user.invitedAt),
      invitation_expires_at: isoText(user.invitationExpiresAt),
      activated_at: isoText(user.activatedAt),
      last_activity_at: isoText(seenAt || null),
      devices_count: used.get(user.id)?.count ?? 0,
    };
  });
  return members.sort((a, b) => a.name.localeCompare(b.name, 'fr'));
}

/** Includes closed branches: a member who only worked in a closed one must not get access to all. */
export async function shopBranches(read: Reader, tenantId: string) {
  const rows = await read.all(
    sql`SELECT * FROM ${branches} WHERE ${liveRowsOf(tenantId)} ORDER BY is_default DESC, name`,
    branches,
  );
  return rows.map(({ id, name, isDefault, isActive }) => ({
    id,
    name,
    is_default: isDefault,
    is_active: isActive,
  }));
}

/**
 * For each member, the number of devices that they have signed in on, and when their current one last contacted the
 * server.
 */
function devicesByMember(read: Reader, tenantId: string, now: number) {
  return read.all(
    sql`SELECT member.user_id, count(*) FILTER (WHERE ${isInUse(now)}) AS count,
               max(CASE WHEN device.user_id = member.user_id THEN visit.synced_at END) AS seen_at
        FROM ${deviceMembers} member
        JOIN ${devices} device ON device.id = member.device_id
        LEFT JOIN ${deviceVisits} visit ON visit.device_id = device.id
        WHERE device.tenant_id = ${tenantId}
        GROUP BY member.user_id`,
    { userId: uuid(), count: integer(), seenAt: nullable(timestamp()) },
  );
}
