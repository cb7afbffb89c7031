import { type AuthSession, currentSessionProvider, type SessionUser } from '#core/auth/session.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { numberOf } from '#core/data/json-values.ts';
import { sameValue } from '#core/data/same-value.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { type Ref, service } from '#core/providers/index.ts';
import { listBranches } from '#core/shop/workable-branches.ts';
import { fetchedRightsProvider } from './arriving.ts';
import type { WireRow } from './wire.ts';

/** Offers a member what they may do now, as soon as the sync brings another role or branch. */
export const rightsWatchProvider = service('rightsWatch', (ref) => {
  ref.listen(fetchedRightsProvider, ({ data }) => {
    if (data?.me) void takeOver(ref, data.me).catch(() => {});
  });
});

async function takeOver(ref: Pick<Ref, 'read'>, me: WireRow): Promise<void> {
  const session = ref.read(currentSessionProvider);
  const { user_id: userId, permissions: told, branch_scope: scope, roles, status_targets: targets } = me;
  if (!session || userId !== session.user.id || !Array.isArray(told)) return;
  const known = session.user;
  const permissionsVersion = Number(me.permissions_version ?? 0);
  // The member has signed in since, and that brought newer rights.
  if (permissionsVersion < (known.permissionsVersion ?? 0)) return;
  const branchScope = Array.isArray(scope) ? scope.map(String) : [];
  const rights: Partial<SessionUser> = {
    permissions: new Set(told.map(String)),
    branchScope,
    highestDiscount: numberOf(me.max_discount_percent),
    statusTargets: Array.isArray(targets) ? targets.map(String) : undefined,
    roles: Array.isArray(roles) ? roles.map(String) : known.roles,
    branchIds: sameValue(branchScope, known.branchScope ?? [])
      ? known.branchIds
      : await workplaces(ref, session, branchScope),
  };
  if (sameValue({ ...known, ...rights }, known)) return;
  await ref.read(sessionActionsProvider).updateUser(session, { ...rights, permissionsVersion });
}

/** The branches that a member works in from now on, the usual one first. Who has several stays where they are. */
async function workplaces(
  ref: Pick<Ref, 'read'>,
  { tenant, user }: AuthSession,
  scope: readonly string[],
): Promise<readonly string[]> {
  const branchIds = scope.length > 0 ? scope : undefined;
  const listed = await listBranches(ref.read(appDatabaseProvider), { tenantId: tenant.id, branchIds });
  const open = listed.map(({ id }) => id);
  // An empty list would open all branches.
  if (open.length === 0) return scope;
  const usual = open.filter((id) => id === user.branchIds[0]);
  return [...new Set([...usual, ...open])];
}
