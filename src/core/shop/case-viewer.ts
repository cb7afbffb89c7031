import { currentPermissionsProvider, syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { type Family, family, type LiveProvider, liveBy, service } from '#core/providers/index.ts';

// Some members see only the repairs that are theirs to do. So whatever shows repairs, or something of one, asks here.

export interface CaseViewer {
  readonly tenantId: string;
  readonly userId: string;
  readonly onlyOwn: boolean;
}

/** The signed-in member. */
export const caseViewerProvider = service('caseViewer', (ref): CaseViewer | undefined => {
  const session = ref.watch(syncSessionProvider);
  const permissions = ref.watch(currentPermissionsProvider);
  const onlyOwn = permissions.has('cases.view_assigned') && !permissions.has('cases.view_all');
  return session && { tenantId: session.tenantId, userId: session.userId, onlyOwn };
});

/** A condition on the repairs `c`. */
export function visibleTo({ tenantId, userId, onlyOwn }: CaseViewer): Sql {
  return every(liveRowsOf(tenantId, 'c'), onlyOwn && sql`c.technician_id = ${userId}`);
}

/**
 * What a query reads of one repair, live. `without` stands for one that the signed-in member may not see, so `load` need
 * not think of that.
 *
 *     export const caseContactsProvider = queryOfCase('caseContacts', [], listCaseContacts);
 *     useWatch(caseContactsProvider(caseId))
 */
export function queryOfCase<T>(
  name: string,
  without: NoInfer<T>,
  load: (read: Reader, tenantId: string, caseId: string) => Promise<T>,
): Family<string, LiveProvider<T>> {
  return caseQueryBy(name, without, async (read, viewer, caseId: string) =>
    (await maySee(read, viewer, caseId)) ? load(read, viewer.tenantId, caseId) : without,
  );
}

/**
 * The same for many repairs, or whatever the argument says. `load` finds them with `visibleTo(viewer)`.
 *
 *     export const customerCasesProvider = caseQueryBy('customerCases', [], listCustomerCases);
 *     useWatch(customerCasesProvider(customerId))
 */
export function caseQueryBy<A, T>(
  name: string,
  without: NoInfer<T>,
  load: (read: Reader, viewer: CaseViewer, argument: A) => Promise<T>,
): Family<A, LiveProvider<T>> {
  return family((argument: A) =>
    liveBy(name, caseViewerProvider, without, (ref, viewer) =>
      ref.watch(appDatabaseProvider).watch((read) => load(read, viewer, argument)),
    ),
  );
}

async function maySee(read: Reader, viewer: CaseViewer, caseId: string): Promise<boolean> {
  if (!viewer.onlyOwn) return true;
  const found = sql`SELECT id FROM ${cases} c WHERE c.id = ${caseId} AND ${visibleTo(viewer)}`;
  return (await read.first(found, pick(cases, 'id'))) !== undefined;
}
