import { currentSessionProvider } from '#core/auth/session.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { numberOf } from '#core/data/json-values.ts';
import { sameValue } from '#core/data/same-value.ts';
import { service } from '#core/providers/index.ts';
import { fetchedRightsProvider } from './arriving.ts';

/** Has the app offer a member what they may do now, as soon as the sync brings the news of another role. */
export const rightsWatchProvider = service('rightsWatch', (ref) => {
  ref.listen(fetchedRightsProvider, ({ data }) => {
    const session = ref.read(currentSessionProvider);
    const { user_id: userId, permissions: told, branch_scope: scope, ...me } = data?.me ?? {};
    if (!session || userId !== session.user.id || !Array.isArray(told)) return;
    const version = Number(me.permissions_version ?? 0);
    // A sign-in since the last pull has brought newer rights.
    if (version < (session.user.permissionsVersion ?? 0)) return;
    const permissions = new Set(told.map(String));
    const branchScope = Array.isArray(scope) ? scope.map(String) : [];
    const highestDiscount = numberOf(me.max_discount_percent);
    const known = session.user;
    const rights = { permissions, branchScope, highestDiscount };
    if (sameValue({ ...known, ...rights }, known)) return;
    const changes = { ...rights, permissionsVersion: version };
    void ref
      .read(sessionActionsProvider)
      .updateUser(session, changes)
      .catch(() => {});
  });
});
