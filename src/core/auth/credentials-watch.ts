import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { users } from '#core/db/tables/users.ts';
import { live, service } from '#core/providers/index.ts';
import { type DeviceUser, withCredentialsVersion } from './device-user.ts';
import { deviceUserListProvider } from './device-users.ts';

const pulledCredentialsVersionsProvider = live('pulledCredentialsVersions', (ref) =>
  ref.watch(appDatabaseProvider).watch(async (read) => {
    const members = await read.all(
      sql`SELECT id, credentials_version FROM ${users}`,
      pick(users, 'id', 'credentialsVersion'),
    );
    return new Map(members.map((member) => [member.id, member.credentialsVersion]));
  }),
);

/** Has this device forget passwords and PINs that were changed elsewhere, as soon as the sync brings the news. */
export const credentialsWatchProvider = service('credentialsWatch', (ref) => {
  const list = ref.read(deviceUserListProvider);
  ref.listen(pulledCredentialsVersionsProvider, ({ data: versions }) => {
    if (versions) void list.replaceAll((members) => withPulledVersions(members, versions)).catch(() => {});
  });
});

export function withPulledVersions(
  members: readonly DeviceUser[],
  versions: ReadonlyMap<string, number>,
): readonly DeviceUser[] {
  const current = members.map((member) => {
    const isKnown = member.credentialsVersion !== undefined;
    return isKnown ? withCredentialsVersion(member, versions.get(member.user.id)) : member;
  });
  return current.some((member, index) => member !== members[index]) ? current : members;
}
