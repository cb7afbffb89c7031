import type { Reader } from '#core/db/database.ts';
import type { Row } from '#core/db/table.ts';
import type { ServerContext } from '../../context.ts';
import { Refusal } from '../../http/refusal.ts';
import type { sessions } from '../../store/server-tables.ts';
import { staffOn } from '../device-members.ts';
import { toldRightsOf } from '../roles/told-rights.ts';
import { asMember, mayWork, type StaffMember } from '../staff.ts';
import type { Device } from './devices.ts';

/**
 * Tells a device that its session has ended, and everything else that it could not ask for later: whose password or PIN
 * has changed, who no longer works here, and whether the account or the shop was deleted.
 */
export async function explainEndedSession(
  read: Reader,
  { now }: ServerContext,
  { userId, deviceId }: Row<typeof sessions>,
): Promise<Refusal> {
  const staff = await staffOn(read, [deviceId]);
  const own = staff.find(({ user }) => user.id === userId);
  const members = staff.map((member) => standingOf(member, now()));
  return new Refusal(401, 'unauthenticated', { meta: { members, deleted: own && deletedOf(own) } });
}

/** Tells the same to a device that has let a member in by itself, and so has no session. */
export async function explainMissingSession(
  { database, now }: ServerContext,
  devices: readonly Pick<Device, 'id'>[],
): Promise<Refusal> {
  const staff = await staffOn(
    database,
    devices.map(({ id }) => id),
  );
  const members = staff.map((member) => standingOf(member, now()));
  return new Refusal(401, 'unauthenticated', { meta: { members } });
}

function standingOf(member: StaffMember, now: number) {
  const { id, credentialsVersion } = member.user;
  const status = mayWork(member, now) ? 'active' : 'deactivated';
  return { id, credentials_version: credentialsVersion, status, ...toldRightsOf(asMember(member, '')) };
}

function deletedOf({ user, shop }: StaffMember): 'account' | 'shop' | undefined {
  if (shop.closedAt !== null) return 'shop';
  // A member who was only removed from the team keeps their name and phone number.
  return user.status === 'deactivated' && user.phone === '' ? 'account' : undefined;
}
