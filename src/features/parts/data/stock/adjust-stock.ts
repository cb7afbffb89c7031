import type { StockAdjustmentReason } from '#core/codes/parts.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { requireAsSeen } from '#core/seen/changed-meanwhile.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { stockIn } from './branch-stock.ts';
import { moveStock, requireStockedPart } from './move-stock.ts';
import { readUnitCosts } from './unit-cost.ts';

export interface StockAdjustment {
  readonly partId: string;
  /** The difference, or the quantity that really lies in the branch where the member works. */
  readonly change: { readonly by: number } | { readonly to: number };
  readonly reason: StockAdjustmentReason;
  readonly note?: string | null;
  /** The stock of the branch that the screen showed to whoever counted. Where it has changed, their count may be older than that. */
  readonly seen?: { readonly stock: number } | undefined;
}

/** Corrects the stock of a part. Does nothing if it is right already. */
export async function adjustStock(
  tx: SyncTransaction,
  { partId, change, reason, note, seen }: StockAdjustment,
): Promise<void> {
  const { tenantId, branchId } = tx.actor;
  const part = await requireStockedPart(tx, tenantId, partId);
  const stock = stockIn(part, branchId);
  const given = 'to' in change ? { stock: change.to } : {};
  if (seen) requireAsSeen(seen, { stock }, { given });
  const qty = 'by' in change ? change.by : change.to - stock;
  if (qty === 0) return;
  const costOf = await readUnitCosts(tx, tenantId);
  await moveStock(tx, part, {
    type: 'adjustment',
    qty,
    unitCost: costOf(part),
    reason,
    note: trimToNull(note),
    counted: 'to' in change ? change.to : undefined,
    occurredAt: tx.now,
  });
}
