import type { StockAdjustmentReason } from '#core/codes/parts.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { moveStock, requireStockedPart } from './move-stock.ts';
import { costMethodSetting, unitCostOf } from './unit-cost.ts';

export interface StockAdjustment {
  readonly partId: string;
  /** How many more or fewer there are, or how many there are now. */
  readonly change: { readonly by: number } | { readonly to: number };
  readonly reason: StockAdjustmentReason;
  readonly note?: string | null;
}

/** Brings the stock of a part to what is really there. Nothing happens where it already says so. */
export async function adjustStock(
  tx: SyncTransaction,
  { partId, change, reason, note }: StockAdjustment,
): Promise<void> {
  const { tenantId } = tx.actor;
  const part = await requireStockedPart(tx, tenantId, partId);
  // Others may have taken some since the member looked.
  const qty = 'by' in change ? change.by : change.to - part.qtyCache;
  if (qty === 0) return;
  const unitCost = unitCostOf(part, costMethodSetting.of(await readTenantSettings(tx, tenantId)));
  await moveStock(tx, part, {
    type: 'adjustment',
    qty,
    unitCost,
    reason,
    note: trimToNull(note),
    counted: 'to' in change ? change.to : undefined,
    occurredAt: tx.now,
  });
}
