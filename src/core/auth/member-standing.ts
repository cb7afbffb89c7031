import type { Row } from '#core/db/table.ts';
import type { users } from '#core/db/tables/users.ts';
import { type DeviceUser, withCredentialsVersion, withoutSecrets } from './device-user.ts';

/** What a device must know of a member to sign them in offline. */
export type MemberStanding = Pick<Row<typeof users>, 'credentialsVersion' | 'status'> & {
  /** The number that they sign in with. Empty once their account was deleted. */
  readonly phone?: string;
};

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
    const { phone = '', credentialsVersion } = standing;
    const moved =
      phone && phone !== member.user.phone ? { ...member, user: { ...member.user, phone } } : member;
    const isKnown = member.credentialsVersion !== undefined;
    return isKnown ? withCredentialsVersion(moved, credentialsVersion) : moved;
  });
  return members.some((member, index) => member !== current[index]) ? current : members;
}
