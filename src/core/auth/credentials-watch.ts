import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { users } from '#core/db/tables/users.ts';
import { live, service } from '#core/providers/index.ts';
import { type DeviceUser, withCredentialsVersion, withoutSecrets } from './device-user.ts';
import { deviceUserListProvider } from './device-users.ts';

/** What a device has to know of a member to let them in by itself. */
export type Standing = Pick<Row<typeof users>, 'credentialsVersion' | 'status'>;

const pulledStandingsProvider = live('pulledStandings', (ref) =>
  ref.watch(appDatabaseProvider).watch(async (read) => {
    const members = await read.all(
      sql`SELECT id, credentials_version, status FROM ${users}`,
      pick(users, 'id', 'credentialsVersion', 'status'),
    );
    return new Map(members.map(({ id, ...standing }) => [id, standing]));
  }),
);

/**
 * Has this device forget passwords and PINs that were changed elsewhere, and those of members who work here no more, as soon
 * as the sync brings the news.
 */
export const credentialsWatchProvider = service('credentialsWatch', (ref) => {
  const list = ref.read(deviceUserListProvider);
  ref.listen(pulledStandingsProvider, ({ data: standings }) => {
    if (standings) void list.replaceAll((members) => withPulledStandings(members, standings)).catch(() => {});
  });
});

export function withPulledStandings(
  members: readonly DeviceUser[],
  standings: ReadonlyMap<string, Standing>,
): readonly DeviceUser[] {
  const current = members.map((member) => {
    const standing = standings.get(member.user.id);
    if (standing?.status === 'deactivated') return withoutSecrets(member);
    const isKnown = member.credentialsVersion !== undefined;
    return isKnown ? withCredentialsVersion(member, standing?.credentialsVersion) : member;
  });
  return current.some((member, index) => member !== members[index]) ? current : members;
}
