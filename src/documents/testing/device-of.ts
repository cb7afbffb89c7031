import type { Permission } from '#core/auth/permissions.ts';
import { currentPermissionsProvider, syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Database } from '#core/db/database.ts';
import { Container, override } from '#core/providers/index.ts';
import { documentShopProvider } from '../document-shop.ts';
import { someShop } from './some-papers.ts';

/**
 * A device that reads the database of `testShop()`, for tests of what documents load. Its member sees all repairs, or with
 * `cases.view_assigned` only their own.
 */
export function deviceOf(database: Database, ...permissions: Permission[]): Container {
  const all: Permission[] = permissions.includes('cases.view_assigned') ? [] : ['cases.view_all'];
  return new Container([
    override(appDatabaseProvider, () => database),
    override(syncSessionProvider, () => ({ tenantId: 'shop', userId: 'amel', branchId: undefined })),
    override(currentPermissionsProvider, () => new Set([...all, ...permissions])),
    override(documentShopProvider, () => ({ status: 'data', data: someShop })),
  ]);
}
