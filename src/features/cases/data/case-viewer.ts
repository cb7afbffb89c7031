import { currentPermissionsProvider, syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { type Family, family, type LiveProvider, liveBy, service } from '#core/providers/index.ts';

/** Who looks at the repairs, and whether they see only those that are theirs to do. */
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
 * What a query reads of the repairs that the signed-in member may see, live. `without` stands while nobody is signed in.
 *
 *     export const caseDetailProvider = caseQueryBy('caseDetail', undefined, readCaseDetail);
 *     useWatch(caseDetailProvider(caseId))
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
