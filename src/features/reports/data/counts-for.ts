import { every, type Sql, sql } from '#core/db/sql.ts';
import { type Viewer, visibleTo } from '#core/shop/viewer.ts';

/** A condition on the repairs `c`: those that this viewer's figures are made of. */
export function countsFor(viewer: Viewer): Sql {
  return every(visibleTo(viewer), viewer.seesRepairs === 'none' && sql`0`);
}
