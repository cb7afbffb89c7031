import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { deviceMembers } from '../store/server-tables.ts';
import type { Member } from './member.ts';
import { asMember, type StaffMember, staffWhere } from './staff.ts';

/** Everybody who has ever signed in on these devices. */
export function staffOn(read: Reader, deviceIds: readonly string[]): Promise<StaffMember[]> {
  const here = sql`SELECT user_id FROM ${deviceMembers} WHERE device_id IN ${deviceIds}`;
  return staffWhere(read, sql`user.id IN (${here})`);
}

/**
 * The member, with the rights and branches of everybody who ever signed in on their device. Members take turns on a
 * device, and whoever uses it now also sends what the others did there.
 */
export async function withWholeDevice(read: Reader, member: Member): Promise<Member> {
  const { tenantId, deviceId } = member;
  const staff = (await staffOn(read, [deviceId])).filter(({ shop }) => shop.id === tenantId);
  const all = [member, ...staff.map((one) => asMember(one, deviceId))];
  const seeWholeShop = all.some(({ branchIds }) => branchIds.length === 0);
  return {
    ...member,
    isOwner: all.some(({ isOwner }) => isOwner),
    colleagueIds: staff.map(({ user }) => user.id),
    permissions: new Set(all.flatMap(({ permissions }) => [...permissions])),
    branchIds: seeWholeShop ? [] : [...new Set(all.flatMap(({ branchIds }) => branchIds))],
  };
}
