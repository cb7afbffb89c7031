import { mayAny, type Permission } from '#core/auth/permissions.ts';
import { currentPermissionsProvider, syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { deviceIdProvider } from '#core/device/device-id.ts';
import {
  type Family,
  family,
  type LiveProvider,
  liveBy,
  type Provider,
  service,
} from '#core/providers/index.ts';
import { shopContextProvider } from './shop-context.ts';
import { type Viewer, viewerProvider, visibleTo } from './viewer.ts';

/** The signed-in shop. */
export const shopIdProvider = service('shopId', (ref) => ref.watch(syncSessionProvider)?.tenantId);

interface Options<F> {
  /** At least one of these permissions is needed. Members without any get `without`. */
  needsOneOf?: readonly Permission[];
  /** What else the query depends on, such as a period. It runs again when that changes. */
  follows?: Provider<F>;
}

/** The type of a query's result, including `undefined` where `without` is undefined. */
type With<T, W> = T | Extract<W, undefined>;

/**
 * A live query for the signed-in shop. It runs again after each write that could change the result. `without` is the result
 * while nobody is signed in. `load` is told who looks, as members may see different rows.
 *
 *     export const commonProblemsProvider = shopQuery('commonProblems', [], listCommonProblems);
 *     export const findingsProvider = shopQuery('findings', [], listFindings, { needsOneOf: ['used_devices.manage'] });
 *
 * For counts and sums, use a `figureQuery`.
 */
export function shopQuery<T, W extends T | undefined, F = undefined>(
  name: string,
  without: W,
  load: (read: Reader, viewer: Viewer, followed: F) => Promise<T>,
  { needsOneOf = [], follows }: Options<F> = {},
): LiveProvider<With<T, W>> {
  return liveBy<Viewer, T | undefined>(name, viewerWithOneOf(needsOneOf), without, (ref, viewer) => {
    const followed = follows && ref.watch(follows);
    return ref.watch(appDatabaseProvider).watch((read) => load(read, viewer, followed as F));
  }) as LiveProvider<With<T, W>>;
}

/**
 * A `shopQuery` that takes an argument, such as the id of a row. For what belongs to one repair, use `queryOfCase`.
 *
 *     export const customerDetailProvider = shopQueryBy('customerDetail', undefined, readCustomerProfile);
 *     useWatch(customerDetailProvider(customerId)) // readCustomerProfile(read, viewer, customerId)
 */
export function shopQueryBy<A, T, W extends T | undefined, F = undefined>(
  name: string,
  without: W,
  load: (read: Reader, viewer: Viewer, argument: A, followed: F) => Promise<T>,
  options: Options<F> = {},
): Family<A, LiveProvider<With<T, W>>> {
  return family((argument: A) =>
    shopQuery(name, without, (read, viewer, followed: F) => load(read, viewer, argument, followed), options),
  );
}

/**
 * A `shopQueryBy` for what belongs to one repair. It gives `without` if the signed-in member may not see the repair, so `load`
 * need not check that.
 *
 *     export const caseContactsProvider = queryOfCase('caseContacts', [], listCaseContacts);
 *     useWatch(caseContactsProvider(caseId))
 */
export function queryOfCase<T, W extends T | undefined>(
  name: string,
  without: W,
  load: (read: Reader, viewer: Viewer, caseId: string) => Promise<T>,
): Family<string, LiveProvider<With<T, W>>> {
  return shopQueryBy(
    name,
    without,
    async (read, viewer, caseId: string): Promise<With<T, W>> =>
      (await maySee(read, viewer, caseId)) ? load(read, viewer, caseId) : (without as With<T, W>),
  );
}

/** Where a member works: the device and the branch, if the shop has branches. */
interface Workplace {
  readonly tenantId: string;
  readonly branchId: string | null;
  readonly deviceId: string;
}

/**
 * A live query for the place where the member works, such as its cash register. After a change of branch, nothing of the old
 * one is shown.
 *
 *     export const openCountProvider = queryOfWorkplace('openCount', undefined, findOpenCount); // (read, place)
 */
export function queryOfWorkplace<T>(
  name: string,
  without: NoInfer<T>,
  load: (read: Reader, place: Workplace) => Promise<T>,
): LiveProvider<T> {
  return liveBy(name, shopContextProvider, without, (ref, { tenantId, branchId = null }) => {
    const deviceId = ref.read(deviceIdProvider);
    return ref
      .watch(appDatabaseProvider)
      .watch(async (read) => load(read, { tenantId, branchId, deviceId: await deviceId() }));
  });
}

async function maySee(read: Reader, viewer: Viewer, caseId: string): Promise<boolean> {
  if (viewer.seesRepairs !== 'own' && !viewer.branchIds?.length) return true;
  const found = sql`SELECT id FROM ${cases} c WHERE c.id = ${caseId} AND ${visibleTo(viewer)}`;
  return (await read.first(found, pick(cases, 'id'))) !== undefined;
}

const viewerWithOneOf = family((rights: readonly Permission[]) =>
  service('viewerWithOneOf', (ref) =>
    mayAny(ref.watch(currentPermissionsProvider), rights) ? ref.watch(viewerProvider) : undefined,
  ),
);
