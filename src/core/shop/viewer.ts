import {
  currentPermissionsProvider,
  currentSessionProvider,
  syncSessionProvider,
} from '#core/auth/session.ts';
import { inBranchesOf, liveRowsOf } from '#core/db/conditions.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { service } from '#core/providers/index.ts';

/** The shop whose rows are read. Functions that need no more than this also accept a session. */
export interface OfShop {
  readonly tenantId: string;
  /** The branches whose repairs and payments are included. An empty list means all. */
  readonly branchIds?: readonly string[] | undefined;
}

/** The member who looks at the data, and what they may see. Members share devices, which therefore hold more. */
export interface Viewer extends OfShop {
  readonly userId: string;
  /** `own`: only the repairs that are assigned to them. */
  readonly seesRepairs: 'all' | 'own' | 'none';
  /** What parts cost the shop, and figures that reveal it. */
  readonly seesCosts: boolean;
  /** Who sold the shop a used device, with their papers. */
  readonly seesSellers: boolean;
}

/** The signed-in member. */
export const viewerProvider = service('viewer', (ref): Viewer | undefined => {
  const session = ref.watch(syncSessionProvider);
  const may = ref.watch(currentPermissionsProvider);
  const branchIds = ref.watch(currentSessionProvider)?.user.branchScope;
  return (
    session && {
      tenantId: session.tenantId,
      branchIds,
      userId: session.userId,
      seesRepairs: may.has('cases.view_all') ? 'all' : may.has('cases.view_assigned') ? 'own' : 'none',
      seesCosts: may.has('parts.view_buy_price'),
      seesSellers: may.has('used_devices.manage'),
    }
  );
});

/**
 * A condition for the repairs `c` that a member may see. It ignores `none`: such members still see repairs as part of other
 * records, for instance the one that a payment is for.
 */
export function visibleTo({ userId, seesRepairs, ...shop }: Viewer): Sql {
  const isTheirs = sql`c.technician_id = ${userId}`;
  const inTheirBranches = inBranchesOf(shop, 'c');
  return every(
    liveRowsOf(shop.tenantId, 'c'),
    // Members also see repairs of other branches that are assigned to them.
    seesRepairs === 'own' ? isTheirs : inTheirBranches && sql`(${inTheirBranches} OR ${isTheirs})`,
  );
}
