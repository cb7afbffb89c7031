import { newId } from '#core/data/new-id.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { sellPriceFromMargin } from '../catalogue/part-price.ts';
import { averageCostAfter } from './average-cost.ts';
import { moveStock, requireStockedPart, type StoredPart } from './move-stock.ts';

/** Pieces of one part that a supplier brought. */
export interface DeliveredPart {
  readonly partId: string;
  /** Pieces, not packs. */
  readonly qty: number;
  /** Centimes a piece. */
  readonly unitCost: number;
  /** Where they differ from those of the whole delivery. */
  readonly supplierId?: string | null;
  readonly reference?: string | null;
}

export interface Delivery {
  /** What its movements are known by together: however often it is saved, it comes once. */
  readonly id?: string;
  readonly lines: readonly DeliveredPart[];
  readonly supplierId?: string | null;
  /** The number on the supplier's paper. */
  readonly reference?: string | null;
}

/** A part that costs something else than the last time. */
export interface BuyPriceChange {
  readonly name: string;
  readonly before: number | null;
  readonly after: number;
}

/**
 * Puts a delivery into the stock, all of it or nothing, and returns whose buying price has changed. What follows its
 * buying price is sold for more or less from now on.
 */
export async function receiveStock(tx: SyncTransaction, delivery: Delivery): Promise<BuyPriceChange[]> {
  const batchId = delivery.id ?? newId(tx.now);
  // The answer to an earlier save can have been lost on its way.
  if (await isReceived(tx, batchId)) return [];
  const priceChanges: BuyPriceChange[] = [];
  for (const { partId, qty, unitCost, ...line } of delivery.lines) {
    const part = await requireStockedPart(tx, tx.actor.tenantId, partId);
    await moveStock(
      tx,
      part,
      {
        type: 'purchase',
        qty,
        unitCost,
        batchId,
        occurredAt: tx.now,
        supplierId: line.supplierId ?? delivery.supplierId ?? null,
        documentRef: trimToNull(line.reference) ?? trimToNull(delivery.reference),
      },
      {
        avgCost: averageCostAfter({ qty: part.qtyCache, averageCost: part.avgCost }, { qty, unitCost }),
        ...pricesAt(part, unitCost),
      },
    );
    if (part.buyPrice !== unitCost) {
      priceChanges.push({ name: part.name, before: part.buyPrice, after: unitCost });
    }
  }
  return priceChanges;
}

export async function isReceived(read: Reader, deliveryId: string): Promise<boolean> {
  return (await countRows(read, sql`${stockMovements} WHERE batch_id = ${deliveryId}`)) > 0;
}

/**
 * What a part costs is said again where it costs what it did: of two deliveries the later one holds, whichever the server hears
 * of first. Its price then stands, even if it was changed by hand since.
 */
function pricesAt({ buyPrice, priceMode, marginBp }: StoredPart, unitCost: number) {
  const followsCost = unitCost !== buyPrice && priceMode === 'margin' && marginBp !== null;
  return { buyPrice: unitCost, ...(followsCost && { sellPrice: sellPriceFromMargin(unitCost, marginBp) }) };
}
