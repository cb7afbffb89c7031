import {
  currentPermissionsProvider,
  currentSessionProvider,
  syncSessionProvider,
} from '#core/auth/session.ts';
import { inBranchesOf, liveRowsOf } from '#core/db/conditions.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { service } from '#core/providers/index.ts';

/** Whose rows are read. A function that needs no more says so, and can be called with a session too. */
export interface OfShop {
  readonly tenantId: string;
  /** The branches whose repairs and payments count; none means the whole shop's. */
  readonly branchIds?: readonly string[] | undefined;
}

/** Who looks, and what they may see of what lies on the device: members take turns on it. */
export interface Viewer extends OfShop {
  readonly userId: string;
  /** `own`: those that are theirs to do. */
  readonly seesRepairs: 'all' | 'own' | 'none';
  /** What parts cost the shop, and what follows from that. */
  readonly seesCosts: boolean;
  /** Who sold the shop a used device, and by which papers. */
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
 * A condition on the repairs `c`. Who is given none still meets some in what they may see, such as the repair that a
 * payment is for.
 */
export function visibleTo({ userId, seesRepairs, ...shop }: Viewer): Sql {
  const isTheirs = sql`c.technician_id = ${userId}`;
  const inTheirBranches = inBranchesOf(shop, 'c');
  return every(
    liveRowsOf(shop.tenantId, 'c'),
    // What somebody was given to do is theirs in other branches too.
    seesRepairs === 'own' ? isTheirs : inTheirBranches && sql`(${inTheirBranches} OR ${isTheirs})`,
  );
}
