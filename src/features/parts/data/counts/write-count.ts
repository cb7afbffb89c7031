import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { requireRow } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { stockIn } from '../stock/branch-stock.ts';
import { requireStockedPart } from '../stock/move-stock.ts';
import { findOpenCount } from './open-count.ts';
import { underWayWith } from './same-count.ts';

const isOver = text(
  'Cet inventaire est déjà terminé.',
  'This count is already over.',
  'انتهى هذا الجرد بالفعل.',
);

/** The count is over, perhaps ended on another device. */
export class CountNotOpen extends ExplainedError {
  override name = 'CountNotOpen';

  constructor(id: string) {
    super(`CountNotOpen: ${id}`, isOver);
  }
}

/** Returns the count that is in progress, or starts one. */
export async function startCount(tx: SyncTransaction, zeroUncounted: boolean): Promise<string> {
  const { tenantId, userId, branchId = null } = tx.actor;
  const open = await findOpenCount(tx, { tenantId, branchId });
  if (open) return open.id;
  const scope = JSON.stringify({ all: true });
  return tx.create(inventoryCounts, { scope, zeroUncounted, startedBy: userId, startedAt: tx.now });
}

/** A counted quantity: pieces on top of those counted before, or the total. */
export type Counted = { readonly more: number } | { readonly total: number };

/**
 * Records a counted quantity of a part, and returns the total known on this device. The expected stock is that at the
 * first count of the part. Scans are sent as additions, so that the server can add up those of several devices.
 */
export async function recordCounted(
  tx: SyncTransaction,
  { countId, partId, counted }: { countId: string; partId: string; counted: Counted },
): Promise<number> {
  const { tenantId, userId } = tx.actor;
  const count = await requireOpenCount(tx, tenantId, countId);
  const part = await requireStockedPart(tx, tenantId, partId);
  const line = await tx.first(
    sql`SELECT * FROM ${inventoryCountLines}
        WHERE inventory_count_id IN (${underWayWith(countId)}) AND part_id = ${partId} AND ${liveRowsOf(tenantId)}
        ORDER BY counted_at DESC, id LIMIT 1`,
    inventoryCountLines,
  );
  const countedQty = 'total' in counted ? counted.total : (line?.countedQty ?? 0) + counted.more;
  if (countedQty < 0) throw new RangeError(`counted: ${countedQty}`);
  const expectedQty = line?.expectedQty ?? stockIn(part, count.branchId ?? tx.actor.branchId);
  const found = { countedQty, difference: countedQty - expectedQty, countedAt: tx.now };
  const options = 'more' in counted ? { meta: { more: counted.more } } : {};
  if (line) await tx.update(inventoryCountLines, line.id, found, options);
  else {
    const made = { inventoryCountId: countId, partId, expectedQty, countedBy: userId };
    await tx.create(inventoryCountLines, { ...made, ...found }, options);
  }
  return countedQty;
}

/** Ends a stock count on all devices that take part. After `completed`, the server corrects the stock. */
export async function closeCount(
  tx: SyncTransaction,
  countId: string,
  status: 'completed' | 'cancelled',
): Promise<void> {
  await requireOpenCount(tx, tx.actor.tenantId, countId);
  const open = await tx.all(underWayWith(countId), pick(inventoryCounts, 'id'));
  // A colleague may have ended one of these rows in another way. The others are ended all the same.
  for (const { id } of open) await tx.asOwnAction().update(inventoryCounts, id, { status });
}

async function requireOpenCount(
  read: Reader,
  tenantId: string,
  id: string,
): Promise<Row<typeof inventoryCounts>> {
  const count = await requireRow(read, inventoryCounts, tenantId, id);
  if (count.status !== 'in_progress') throw new CountNotOpen(id);
  return count;
}
