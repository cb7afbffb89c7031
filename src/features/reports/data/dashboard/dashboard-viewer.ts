import { currentPermissionsProvider, syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Reader } from '#core/db/database.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { type LiveProvider, liveBy, type Provider, type Ref, service } from '#core/providers/index.ts';
import { visibleTo } from '#core/shop/case-viewer.ts';

/** Who looks at the dashboard, and which repairs count for them. */
export interface DashboardViewer {
  readonly tenantId: string;
  readonly userId: string;
  readonly sees: 'all' | 'own' | 'none';
}

const dashboardViewerProvider = service('dashboardViewer', (ref): DashboardViewer | undefined => {
  const session = ref.watch(syncSessionProvider);
  const permissions = ref.watch(currentPermissionsProvider);
  const sees = permissions.has('cases.view_all')
    ? 'all'
    : permissions.has('cases.view_assigned')
      ? 'own'
      : 'none';
  return session && { tenantId: session.tenantId, userId: session.userId, sees };
});

/** The same where they may see what was paid and what is owed. */
export const moneyViewerProvider = service('dashboardMoneyViewer', (ref) => {
  const permissions = ref.watch(currentPermissionsProvider);
  return permissions.has('reports.financial') || permissions.has('payments.view')
    ? ref.watch(dashboardViewerProvider)
    : undefined;
});

/** A condition on the repairs `c`: those that this viewer's figures are made of. */
export function countsFor({ tenantId, userId, sees }: DashboardViewer): Sql {
  return every(
    visibleTo({ tenantId, userId, onlyOwn: sees === 'own' }),
    sql`c.is_demo = 0`,
    sees === 'none' && sql`0`,
  );
}

/**
 * One figure of the dashboard, live. Each is read by itself, so that one that fails leaves the others as they are.
 *
 *     export const workloadProvider = figure('workload', (ref, viewer) => (read) => readWorkload(read, viewer));
 */
export function figure<T>(
  name: string,
  query: (ref: Ref, viewer: DashboardViewer) => (read: Reader) => Promise<T>,
  viewer: Provider<DashboardViewer | undefined> = dashboardViewerProvider,
): LiveProvider<T | undefined> {
  return liveBy<DashboardViewer, T | undefined>(name, viewer, undefined, (ref, who) =>
    ref.watch(appDatabaseProvider).watch(query(ref, who)),
  );
}
