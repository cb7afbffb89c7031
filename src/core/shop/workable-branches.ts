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
  /** Nothing where the member may work in all of them. */
  readonly branchIds: readonly string[] | undefined;
}

const scopeProvider = service('branchScope', (ref): Scope | undefined => {
  const session = ref.watch(currentSessionProvider);
  return session && { tenantId: session.tenant.id, branchIds: openBranchIds(session.user) };
});

/** The shop's branches that the signed-in member may work in, the main one first. */
export const workableBranchesProvider = liveBy('workableBranches', scopeProvider, [], (ref, scope) =>
  ref.watch(appDatabaseProvider).watch((read) => listBranches(read, scope)),
);

/** Whether the member has a choice at all. */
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
