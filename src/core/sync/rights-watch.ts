import { currentSessionProvider } from '#core/auth/session.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { sameValue } from '#core/data/same-value.ts';
import { service } from '#core/providers/index.ts';
import { fetchedRightsProvider } from './arriving.ts';

/** Has the app offer a member what they may do now, as soon as the sync brings the news of another role. */
export const rightsWatchProvider = service('rightsWatch', (ref) => {
  ref.listen(fetchedRightsProvider, ({ data }) => {
    const session = ref.read(currentSessionProvider);
    const { user_id: userId, permissions: told, permissions_version, branch_scope: scope } = data?.me ?? {};
    if (!session || userId !== session.user.id || !Array.isArray(told)) return;
    const version = Number(permissions_version ?? 0);
    // A sign-in since the last pull has brought newer rights.
    if (version < (session.user.permissionsVersion ?? 0)) return;
    const permissions = new Set(told.map(String));
    const branchScope = Array.isArray(scope) ? scope.map(String) : [];
    const known = session.user;
    if (sameValue(permissions, known.permissions) && sameValue(branchScope, known.branchScope ?? [])) return;
    const changes = { permissions, permissionsVersion: version, branchScope };
    void ref
      .read(sessionActionsProvider)
      .updateUser(session, changes)
      .catch(() => {});
  });
});
