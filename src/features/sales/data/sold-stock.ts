import { groupBy } from '#core/data/group-by.ts';
import { requireRow } from '#core/db/read-rows.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { moveStock, readUnitCosts, requirePart } from '#features/parts/data/index.ts';
import type { NewSaleLine } from './new-sale.ts';
import { NotEnoughStock } from './sale-refused.ts';
import { allowNegativeStockSetting } from './sales-settings.ts';

/** Adds the cost of each part or device to its line. The cost is null if this device does not know it. */
export async function withCosts(tx: SyncTransaction, lines: readonly NewSaleLine[]) {
  const { tenantId } = tx.actor;
  const costOf = await readUnitCosts(tx, tenantId);
  return Promise.all(
    lines.map(async (line) => {
      if (line.usedDeviceId) {
        const { purchasePrice } = await requireRow(tx, usedDevices, tenantId, line.usedDeviceId);
        return { ...line, sku: null, unitCost: purchasePrice };
      }
      const part = line.partId === null ? undefined : await requirePart(tx, tenantId, line.partId);
      return { ...line, sku: part?.sku ?? null, unitCost: part ? costOf(part) : 0 };
    }),
  );
}

/** Takes the sold parts out of the stock. Returns the names of those that there were too few of. */
export async function takeFromStock(
  tx: SyncTransaction,
  { id: batchId, number: documentRef }: { readonly id: string; readonly number: string },
  lines: Awaited<ReturnType<typeof withCosts>>,
): Promise<string[]> {
  const { tenantId } = tx.actor;
  const maySellShort = allowNegativeStockSetting.of(await readTenantSettings(tx, tenantId));
  const short = new Set<string>();
  async function take(partId: string, sold: typeof lines): Promise<void> {
    // The same part can be in several lines, at different prices.
    for (const { qty, unitCost } of sold) {
      const part = await requirePart(tx, tenantId, partId);
      if (!part.trackStock) return;
      const left = part.qtyCache - qty;
      if (!maySellShort && left < part.reservedQtyCache) throw new NotEnoughStock(part.name);
      if (left < 0) short.add(part.name);
      await moveStock(tx, part, {
        type: 'sale',
        qty: -qty,
        unitCost,
        occurredAt: tx.now,
        batchId,
        documentRef,
      });
    }
  }
  const byPart = groupBy(lines, ({ partId }) => partId);
  await Promise.all(Array.from(byPart, ([partId, sold]) => take(partId, sold)));
  return [...short];
}
