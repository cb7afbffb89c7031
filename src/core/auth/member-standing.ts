import { sameValue } from '#core/data/same-value.ts';
import type { Row } from '#core/db/table.ts';
import type { users } from '#core/db/tables/users.ts';
import { type DeviceUser, withCredentialsVersion, withoutSecrets } from './device-user.ts';
import type { SessionUser } from './session.ts';

/** What a device must know of a member to sign them in offline, and to call them by their name. */
export type MemberStanding = Pick<Row<typeof users>, 'credentialsVersion' | 'status'> & {
  /** The number that they sign in with. Empty once their account was deleted. */
  readonly phone?: string;
  readonly name?: string;
};

/** What the shop has corrected in who a member is. Undefined if this device knows it. */
export function correctedUser(
  known: SessionUser,
  { name, phone }: Partial<MemberStanding> = {},
): Partial<SessionUser> | undefined {
  const told = { ...(name && { name }), ...(phone && { phone }) };
  return sameValue({ ...known, ...told }, known) ? undefined : told;
}

/** The members of this device, updated with what the shop says of them now. */
export function withStandings(
  members: readonly DeviceUser[],
  standings: ReadonlyMap<string, MemberStanding>,
): readonly DeviceUser[] {
  const current = members.flatMap((member) => {
    const standing = standings.get(member.user.id);
    if (!standing) return member;
    if (standing.status === 'deactivated') {
      // Whoever deletes their account also leaves the lock screens of the shop.
      return standing.phone === '' ? [] : withoutSecrets(member);
    }
    const changes = correctedUser(member.user, standing);
    const corrected = changes ? { ...member, user: { ...member.user, ...changes } } : member;
    const isKnown = member.credentialsVersion !== undefined;
    return isKnown ? withCredentialsVersion(corrected, standing.credentialsVersion) : corrected;
  });
  return members.some((member, index) => member !== current[index]) ? current : members;
}
