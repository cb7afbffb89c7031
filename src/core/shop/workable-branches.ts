import { currentSessionProvider, openBranchIds } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { every, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { branches } from '#core/db/tables/branches.ts';
import { liveBy, service } from '#core/providers/index.ts';

interface Scope {
  readonly tenantId: string;
  /** Undefined if the member may work in all branches. */
  readonly branchIds: readonly string[] | undefined;
}

const scopeProvider = service('branchScope', (ref): Scope | undefined => {
  const session = ref.watch(currentSessionProvider);
  return session && { tenantId: session.tenant.id, branchIds: openBranchIds(session.user) };
});

/** The branches in which the signed-in member may work, the main one first. */
export const workableBranchesProvider = liveBy('workableBranches', scopeProvider, [], (ref, scope) =>
  ref.watch(appDatabaseProvider).watch((read) => listBranches(read, scope)),
);

/** Whether there is more than one branch to choose from. */
export const choosesBranchProvider = service(
  'choosesBranch',
  (ref) => (ref.watch(workableBranchesProvider).data ?? []).length > 1,
  { whileWatched: true },
);

export function listBranches(read: Reader, { tenantId, branchIds }: Scope) {
  const open = every(liveRowsOf(tenantId), sql`is_active`, branchIds && sql`id IN ${branchIds}`);
  return read.all(
    sql`SELECT id, name FROM ${branches} WHERE ${open} ORDER BY is_default DESC, name`,
    pick(branches, 'id', 'name'),
  );
}
