/*
 * Carries changed roles and branches into the stored users of this device and into the open
 * session. A new answer with the member's rights, or a change of the branches in the database,
 * starts the same pass. That pass reads both again, so it does not matter which arrives first. The
 * list of users is rewritten before the session, and the session only where something differs.
 */
import { deviceUserListProvider } from '#core/auth/device-users.ts';
import { branchesHere, changedRights, toldRights, withRights } from '#core/auth/member-rights.ts';
import { currentSessionProvider } from '#core/auth/session.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { objectsOf } from '#core/data/json-values.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { live, type Ref, service } from '#core/providers/index.ts';
import { fetchedRightsProvider } from './arriving.ts';
import type { WireRow } from './wire.ts';

const branchesProvider = live('branchesHere', (ref) => ref.watch(appDatabaseProvider).watch(branchesHere));

/**
 * Offers a member what they may do now, as soon as the sync brings another role or branch, and the others of this device once
 * they take over, also offline.
 */
export const rightsWatchProvider = service('rightsWatch', (ref) => {
  const follow = () => {
    const { me } = ref.read(fetchedRightsProvider).data ?? {};
    // A failed pass is dropped silently; the next change of either source starts a new one.
    if (me) void takeOver(ref, me).catch(() => {});
  };
  ref.listen(fetchedRightsProvider, follow);
  ref.listen(branchesProvider, follow);
  follow();
});

async function takeOver(ref: Pick<Ref, 'read'>, me: WireRow): Promise<void> {
  const told = toldRights([me, ...objectsOf(me.colleagues)]);
  const open = await branchesHere(ref.read(appDatabaseProvider));
  await ref.read(deviceUserListProvider).replaceAll((members) => withRights(members, told, open));
  const session = ref.read(currentSessionProvider);
  const changes = session && changedRights(session.user, told.get(session.user.id), open);
  if (changes) await ref.read(sessionActionsProvider).updateUser(session, changes);
}
