import { currentSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { payments } from '#core/db/tables/payments.ts';
import { live, service } from '#core/providers/index.ts';
import { getsMoreBranches, getsMoreTables, tablesHiddenHere } from './pull/reshape-tables.ts';
import { readAwaitedTables, valuesOfRights } from './pull/values-of-rights.ts';
import { readState } from './sync-state.ts';
import type { WireRow } from './wire.ts';

/**
 * Whose rights the rows on this device follow, the tables that are being fetched again because those rights changed, and whether
 * a new device is still being given its first copy of the shop.
 */
export const fetchedRightsProvider = live('fetchedRights', (ref) =>
  ref.watch(appDatabaseProvider).watch(async (read) => {
    const me = JSON.parse((await readState(read, 'me')) ?? 'null') as WireRow | null;
    // The server tells who somebody is before it sends the first rows.
    const isNew = me !== null && (await readState(read, 'snapshot_status')) !== 'complete';
    return { me, isNew, fetching: await readAwaitedTables(read) };
  }),
);

/**
 * Whether rows that the member may see are still on their way: the device is new, a member with other rights used it before, or
 * the member's own rights have changed. A record that is not found may then arrive soon. Undefined until the device knows.
 */
export const isArrivingProvider = service(
  'isArriving',
  (ref): boolean | undefined => {
    const user = ref.watch(currentSessionProvider)?.user;
    const { status, data } = ref.watch(fetchedRightsProvider);
    if (!data) return status === 'loading' ? undefined : false;
    if (data.isNew || data.fetching.length > 0) return true;
    if (!user || !data.me || data.me.user_id === user.id) return false;
    const now = { permissions: [...user.permissions], branch_scope: user.branchScope ?? [] };
    const { won } = valuesOfRights(data.me, now);
    return won.length > 0 || getsMoreTables(data.me, now) || getsMoreBranches(data.me, now);
  },
  { whileWatched: true },
);

/**
 * Whether rows of the member's branches are still on their way, so that a sum over those here is too small. Undefined until the
 * device knows. What was only hidden in a row says so itself: it is null.
 */
export const lacksRowsProvider = service(
  'lacksRows',
  (ref): boolean | undefined => {
    const user = ref.watch(currentSessionProvider)?.user;
    const { status, data } = ref.watch(fetchedRightsProvider);
    if (!data) return status === 'loading' ? undefined : false;
    // Payments follow no rights. They are fetched again when the branches change.
    if (data.isNew || data.fetching.includes(payments.name)) return true;
    if (!user || !data.me || data.me.user_id === user.id) return false;
    return getsMoreBranches(data.me, { branch_scope: user.branchScope ?? [] });
  },
  { whileWatched: true },
);

/**
 * Whether this device has no expenses, as somebody had it who may not see them. Those of an open cash register always stay.
 * Undefined until the device knows.
 */
export const lacksExpensesProvider = service(
  'lacksExpenses',
  (ref): boolean | undefined => {
    const { status, data } = ref.watch(fetchedRightsProvider);
    if (!data) return status === 'loading' ? undefined : false;
    const isHidden = data.me !== null && tablesHiddenHere(data.me)?.has(expenses.name) === true;
    return isHidden || data.isNew || data.fetching.includes(expenses.name);
  },
  { whileWatched: true },
);

/** Whether any expenses of the member's branches are missing. */
export const lacksAnyExpensesProvider = service(
  'lacksAnyExpenses',
  (ref) => ref.watch(lacksExpensesProvider) || ref.watch(lacksRowsProvider),
  { whileWatched: true },
);
