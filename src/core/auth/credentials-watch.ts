import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { users } from '#core/db/tables/users.ts';
import { live, service } from '#core/providers/index.ts';
import { deviceUserListProvider } from './device-users.ts';
import { correctedUser, type MemberStanding, withStandings } from './member-standing.ts';
import { currentSessionProvider } from './session.ts';
import { sessionActionsProvider } from './session-controller.ts';

const pulledStandingsProvider = live('pulledStandings', (ref) =>
  ref.watch(appDatabaseProvider).watch(async (read): Promise<ReadonlyMap<string, MemberStanding>> => {
    const members = await read.all(
      sql`SELECT id, credentials_version, status, phone, name FROM ${users}`,
      pick(users, 'id', 'credentialsVersion', 'status', 'phone', 'name'),
    );
    return new Map(members.map(({ id, ...standing }) => [id, standing]));
  }),
);

/**
 * Keeps this device's list of members up to date with the sync: it knows them by their present name and phone number, and signs
 * them in with no password or PIN that was changed elsewhere, and not after they have left the shop.
 */
export const credentialsWatchProvider = service('credentialsWatch', (ref) => {
  const list = ref.read(deviceUserListProvider);
  ref.listen(pulledStandingsProvider, ({ data: standings }) => {
    if (!standings) return;
    void list.replaceAll((members) => withStandings(members, standings)).catch(() => {});
    const session = ref.read(currentSessionProvider);
    const changes = session && correctedUser(session.user, standings.get(session.user.id));
    if (!changes) return;
    void ref
      .read(sessionActionsProvider)
      .updateUser(session, changes)
      .catch(() => {});
  });
});
