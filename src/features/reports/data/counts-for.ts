import { every, type Sql, sql } from '#core/db/sql.ts';
import { type Viewer, visibleTo } from '#core/shop/viewer.ts';

/** A condition on the repairs `c`: those that count in the figures of this member. */
export function countsFor(viewer: Viewer): Sql {
  return every(visibleTo(viewer), viewer.seesRepairs === 'none' && sql`0`);
}
