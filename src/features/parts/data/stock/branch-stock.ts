import { readObject } from '#core/data/json.ts';
import type { Row } from '#core/db/table.ts';
import type { parts } from '#core/db/tables/parts.ts';

type Stock = Pick<Row<typeof parts>, 'qtyCache' | 'branchQtyCache'>;

/**
 * How many pieces lie in a branch. People count and type what is on the shelf before them, not what the whole shop has,
 * which counts only where the shop has no branches.
 *
 *     stockIn({ qtyCache: 8, branchQtyCache: '{"centre":3,"east":5}' }, 'centre') // 3
 */
export function stockIn({ qtyCache, branchQtyCache }: Stock, branchId: string | null | undefined): number {
  return branchId ? Math.trunc(Number(readObject(branchQtyCache)[branchId])) || 0 : qtyCache;
}

/** The stored quantities of all branches after pieces came to one of them, or left it. */
export function withBranchQty({ branchQtyCache }: Stock, branchId: string, qty: number): string {
  const branches = readObject(branchQtyCache);
  return JSON.stringify({ ...branches, [branchId]: (Number(branches[branchId]) || 0) + qty });
}
