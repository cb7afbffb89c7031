import { type Sql, sql } from '#core/db/sql.ts';
import type { Viewer } from '#core/shop/viewer.ts';

/**
 * What was in stock after each movement `m` of a part, in the branches whose movements the viewer sees: with one that leaves
 * some out, the total of the shop would not follow from the others.
 */
export function stockAfter({ branchIds }: Viewer): Sql {
  return branchIds?.length ? sql`sum(m.qty) OVER (ORDER BY m.occurred_at, m.id)` : sql`m.qty_after`;
}
