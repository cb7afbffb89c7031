import { reachesAllBranches } from '#core/auth/session.ts';
import { readTexts } from '#core/data/json.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { columnsOf, type Sql, sql } from '#core/db/sql.ts';
import { users } from '#core/db/tables/users.ts';
import { DAY } from '#core/time/durations.ts';
import { credentials, roles, shops } from '../store/server-tables.ts';
import type { Member } from './member.ts';
import { allowedBy, rightsOf } from './roles/role-rights.ts';

const shape = { user: users, credentials, role: roles, shop: shops };

/** A member of a shop, with everything that decides what they may do there. */
export type StaffMember = Shaped<typeof shape>;

/** ``staffWhere(read, sql`user.phone = ${phone}`)`` */
export function staffWhere(read: Reader, condition: Sql): Promise<StaffMember[]> {
  return read.all(
    sql`SELECT ${columnsOf(users, 'user')}, ${columnsOf(credentials, 'credentials')},
               ${columnsOf(roles, 'role')}, ${columnsOf(shops, 'shop')}
        FROM ${users} user
        JOIN ${credentials} credentials ON credentials.user_id = user.id
        JOIN ${roles} role ON role.id = credentials.role_id
        JOIN ${shops} shop ON shop.id = user.tenant_id
        WHERE user.deleted_at IS NULL AND ${condition}
        ORDER BY user.created_at, user.id`,
    shape,
  );
}

/** How long the owner of a deleted shop can still sign in to download its data. */
export const CLOSING_TIME = 30 * DAY;

export function mayWork({ user, shop }: StaffMember, now: number): boolean {
  if (user.status !== 'active') return false;
  return shop.closedAt === null || (user.isOwner && now < shop.closedAt + CLOSING_TIME);
}

/**
 * Whether somebody can sign in with this number. A shop may know it, too, because it once typed it into an invitation, or
 * because somebody who has left had it.
 */
export async function hasAccount(read: Reader, phone: string, now: number): Promise<boolean> {
  const people = await staffWhere(read, sql`user.phone = ${phone}`);
  return people.some((person) => mayWork(person, now));
}

export function asMember({ user, credentials, role, shop }: StaffMember, deviceId: string): Member {
  const rights = rightsOf(role);
  const { maxDiscountPercent, statusTargets } = rights;
  const places = placesOf({ user, credentials, role });
  const revoked = user.isOwner ? [] : readTexts(user.permissionRevocations);
  return {
    tenantId: shop.id,
    userId: user.id,
    deviceId,
    isOwner: user.isOwner,
    role: role.name,
    // Rights that were taken from this member alone.
    permissions: new Set(allowedBy(rights).filter((one) => !revoked.includes(one))),
    permissionsVersion: user.permissionsVersion,
    highestDiscount: maxDiscountPercent ?? undefined,
    statusTargets: statusTargets ?? undefined,
    branchIds: places,
    usualBranchId: readTexts(credentials.branchIds)[0] ?? null,
  };
}

/** The same for somebody who may have left the shop, and may do nothing any more then. */
export function asMemberNow(staff: StaffMember, deviceId: string, now: number): Member {
  const member = asMember(staff, deviceId);
  return mayWork(staff, now) ? member : { ...member, isOwner: false, permissions: new Set<never>() };
}

/** The branches that a member is limited to; none means all. */
export function placesOf({
  user,
  credentials,
  role,
}: Pick<StaffMember, 'user' | 'credentials' | 'role'>): readonly string[] {
  return user.isOwner || reachesAllBranches(role.name) ? [] : readTexts(credentials.branchIds);
}
