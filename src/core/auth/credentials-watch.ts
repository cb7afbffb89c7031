import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { users } from '#core/db/tables/users.ts';
import { live, service } from '#core/providers/index.ts';
import { deviceUserListProvider } from './device-users.ts';
import { type MemberStanding, withStandings } from './member-standing.ts';
import { currentSessionProvider } from './session.ts';
import { sessionActionsProvider } from './session-controller.ts';

const pulledStandingsProvider = live('pulledStandings', (ref) =>
  ref.watch(appDatabaseProvider).watch(async (read): Promise<ReadonlyMap<string, MemberStanding>> => {
    const members = await read.all(
      sql`SELECT id, credentials_version, status, phone FROM ${users}`,
      pick(users, 'id', 'credentialsVersion', 'status', 'phone'),
    );
    return new Map(members.map(({ id, ...standing }) => [id, standing]));
  }),
);

/**
 * Has this device let members in as the shop knows them, as soon as the sync brings the news: with the number that they have
 * now, without a password or PIN that was changed elsewhere, and not at all once they work here no more.
 */
export const credentialsWatchProvider = service('credentialsWatch', (ref) => {
  const list = ref.read(deviceUserListProvider);
  ref.listen(pulledStandingsProvider, ({ data: standings }) => {
    if (!standings) return;
    void list.replaceAll((members) => withStandings(members, standings)).catch(() => {});
    const session = ref.read(currentSessionProvider);
    const phone = session && standings.get(session.user.id)?.phone;
    if (!phone || phone === session.user.phone) return;
    void ref
      .read(sessionActionsProvider)
      .updateUser(session, { phone })
      .catch(() => {});
  });
});
