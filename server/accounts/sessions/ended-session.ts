import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import type { ServerContext } from '../../context.ts';
import { Refusal } from '../../http/refusal.ts';
import { deviceMembers, type sessions } from '../../store/server-tables.ts';
import { mayWork, type StaffMember, staffWhere } from '../staff.ts';

/**
 * Tells a device that its session has ended, and everything else that it could not ask for later: whose password or PIN
 * has changed, who no longer works here, and whether the account or the shop was deleted.
 */
export async function explainEndedSession(
  read: Reader,
  { now }: ServerContext,
  { userId, deviceId }: Row<typeof sessions>,
): Promise<Refusal> {
  const here = sql`SELECT user_id FROM ${deviceMembers} WHERE device_id = ${deviceId}`;
  const staff = await staffWhere(read, sql`user.id IN (${here})`);
  const members = staff.map((member) => ({
    id: member.user.id,
    credentials_version: member.user.credentialsVersion,
    status: mayWork(member, now()) ? 'active' : 'deactivated',
  }));
  const own = staff.find(({ user }) => user.id === userId);
  return new Refusal(401, 'unauthenticated', { meta: { members, deleted: own && deletedOf(own) } });
}

function deletedOf({ user, shop }: StaffMember): 'account' | 'shop' | undefined {
  if (shop.closedAt !== null) return 'shop';
  // A member who was only removed from the team keeps their name and phone number.
  return user.status === 'deactivated' && user.phone === '' ? 'account' : undefined;
}
