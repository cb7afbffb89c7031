import { syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Reader } from '#core/db/database.ts';
import { type Family, family, type LiveProvider, liveBy, service } from '#core/providers/index.ts';

/** The signed-in shop. What is read of it stays while its member goes to another branch. */
export const shopIdProvider = service('shopId', (ref) => ref.watch(syncSessionProvider)?.tenantId);

/**
 * What a query reads of the signed-in shop, live: it is read again after each write that could change it. `without` stands
 * while nobody is signed in.
 *
 *     export const commonProblemsProvider = shopQuery('commonProblems', [], listCommonProblems);
 */
export function shopQuery<T>(
  name: string,
  without: NoInfer<T>,
  load: (read: Reader, tenantId: string) => Promise<T>,
): LiveProvider<T> {
  return liveBy(name, shopIdProvider, without, (ref, tenantId) =>
    ref.watch(appDatabaseProvider).watch((read) => load(read, tenantId)),
  );
}

/**
 * The same for one row, or whatever the argument says. What belongs to a repair is a `queryOfCase` instead.
 *
 *     export const customerDetailProvider = shopQueryBy('customerDetail', undefined, readCustomerProfile);
 *     useWatch(customerDetailProvider(customerId))
 */
export function shopQueryBy<A, T>(
  name: string,
  without: NoInfer<T>,
  load: (read: Reader, tenantId: string, argument: A) => Promise<T>,
): Family<A, LiveProvider<T>> {
  return family((argument: A) =>
    shopQuery(name, without, (read, tenantId) => load(read, tenantId, argument)),
  );
}
