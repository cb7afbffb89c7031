import type { Row } from '#core/db/table.ts';
import type { users } from '#core/db/tables/users.ts';
import { type DeviceUser, withCredentialsVersion, withoutSecrets } from './device-user.ts';

/** What a device has to know of a member to let them in by itself. */
export type MemberStanding = Pick<Row<typeof users>, 'credentialsVersion' | 'status'> & {
  /** What they sign in with; empty once they are gone. */
  readonly phone?: string;
};

/** The members of this device as the shop has told of them since, by their ids. */
export function withStandings(
  members: readonly DeviceUser[],
  standings: ReadonlyMap<string, MemberStanding>,
): readonly DeviceUser[] {
  const current = members.map((member) => {
    const standing = standings.get(member.user.id);
    if (!standing) return member;
    if (standing.status === 'deactivated') return withoutSecrets(member);
    const { phone = '', credentialsVersion } = standing;
    const moved =
      phone && phone !== member.user.phone ? { ...member, user: { ...member.user, phone } } : member;
    const isKnown = member.credentialsVersion !== undefined;
    return isKnown ? withCredentialsVersion(moved, credentialsVersion) : moved;
  });
  return current.some((member, index) => member !== members[index]) ? current : members;
}
