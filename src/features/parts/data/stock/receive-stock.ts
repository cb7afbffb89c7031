import { newId } from '#core/data/new-id.ts';
import { sameValue } from '#core/data/same-value.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import { isEmptyForGood } from '#core/sync/pull/hidden-values.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { sellPriceFromMargin } from '../catalogue/part-price.ts';
import { averageCostAfter } from './average-cost.ts';
import { moveStock, requireStockedPart, type StoredPart } from './move-stock.ts';

/** The delivered pieces of one part. */
export interface DeliveredPart {
  readonly partId: string;
  /** The number of pieces, not of packs. */
  readonly qty: number;
  /** The cost of one piece, in centimes. */
  readonly unitCost: number;
  /** Only if they differ from those of the whole delivery. */
  readonly supplierId?: string | null;
  readonly reference?: string | null;
}

export interface Delivery {
  /** The id of the delivery. Saving it twice with the same id adds its pieces once. */
  readonly id?: string;
  readonly lines: readonly DeliveredPart[];
  readonly supplierId?: string | null;
  /** The number of the supplier's delivery note. */
  readonly reference?: string | null;
}

/** A part whose buying price has changed with a delivery. */
export interface BuyPriceChange {
  readonly name: string;
  readonly before: number | null;
  readonly after: number;
}

/**
 * Adds a delivery to the stock, all of it or nothing. Returns the parts whose buying price has changed. Parts that are
 * priced by margin get a new selling price.
 */
export async function receiveStock(tx: SyncTransaction, delivery: Delivery): Promise<BuyPriceChange[]> {
  const batchId = delivery.id ?? newId(tx.now);
  const received = delivery.lines.map((line) => ({
    partId: line.partId,
    qty: line.qty,
    unitCost: line.unitCost,
    supplierId: line.supplierId ?? delivery.supplierId ?? null,
    documentRef: trimToNull(line.reference) ?? trimToNull(delivery.reference),
  }));
  // The delivery may be recorded already: somebody saves again if they never saw the answer.
  const recorded = await readReceived(tx, batchId);
  if (recorded.length > 0) {
    if (!sameLines(recorded, received)) throw new DeliveryRecorded(batchId);
    return [];
  }
  const isAverageKnown = await isEmptyForGood(tx, parts, parts.columns.avgCost);
  const priceChanges: BuyPriceChange[] = [];
  for (const { partId, qty, unitCost, ...source } of received) {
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
        ...source,
      },
      {
        // What the older pieces cost may be hidden here. Then the server has to tell the average.
        avgCost:
          part.avgCost === null && part.qtyCache > 0 && !isAverageKnown
            ? null
            : averageCostAfter({ qty: part.qtyCache, averageCost: part.avgCost }, { qty, unitCost }),
        ...pricesAt(part, unitCost),
        // A part that is delivered is sold again, also if a colleague has deactivated it meanwhile.
        isActive: true,
      },
    );
    if (unitCost > 0 && part.buyPrice !== unitCost) {
      priceChanges.push({ name: part.name, before: part.buyPrice, after: unitCost });
    }
  }
  return priceChanges;
}

export async function isReceived(read: Reader, deliveryId: string): Promise<boolean> {
  return (await readReceived(read, deliveryId)).length > 0;
}

const shape = pick(stockMovements, 'partId', 'qty', 'unitCost', 'supplierId', 'documentRef');

type ReceivedLine = Shaped<typeof shape>;

function readReceived(read: Reader, deliveryId: string): Promise<ReceivedLine[]> {
  return read.all(
    sql`SELECT ${namesOf(shape, 'm')} FROM ${stockMovements} m WHERE m.batch_id = ${deliveryId}`,
    shape,
  );
}

function sameLines(one: readonly ReceivedLine[], other: readonly ReceivedLine[]): boolean {
  const written = (lines: readonly ReceivedLine[]) =>
    lines.map((line) => JSON.stringify(Object.entries(line).sort())).sort();
  return sameValue(written(one), written(other));
}

const isRecorded = text(
  "Cette entrée est déjà enregistrée, telle que vous l'aviez validée d'abord. Ajustez le stock des pièces qui diffèrent.",
  'This stock in is recorded already, as you had confirmed it first. Adjust the stock of the parts that differ.',
  'هذا الإدخال مسجّل بالفعل كما أكّدته أول مرة. عدّل مخزون القطع المختلفة.',
);

/** An earlier try has recorded the delivery, with other lines. */
export class DeliveryRecorded extends ExplainedError {
  override name = 'DeliveryRecorded';

  constructor(id: string) {
    super(`DeliveryRecorded: ${id}`, isRecorded);
  }
}

/**
 * The buying price is written even if it is the same. Otherwise an older delivery that arrives at the server later
 * would replace it. The selling price is only written if the buying price has changed, so that one set by hand stays.
 * Pieces that came for free say nothing about either.
 */
export function pricesAt({ buyPrice, priceMode, marginBp }: StoredPart, unitCost: number) {
  if (unitCost === 0) return {};
  const followsCost = unitCost !== buyPrice && priceMode === 'margin' && marginBp !== null;
  return { buyPrice: unitCost, ...(followsCost && { sellPrice: sellPriceFromMargin(unitCost, marginBp) }) };
}
