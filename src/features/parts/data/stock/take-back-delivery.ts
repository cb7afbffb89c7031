import { integer } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { standingMovements } from '#core/db/standing-movements.ts';
import { pick } from '#core/db/table.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { moveStock, requireStockedPart } from './move-stock.ts';
import { pricesAt } from './receive-stock.ts';

interface DeliveryOfPart {
  readonly partId: string;
  /** The id of the delivery. */
  readonly batchId: string;
}

/**
 * Takes back what a delivery brought of a part, for instance if its price was mistyped: the pieces leave the branch that had
 * got them, and their cost counts no more. Does nothing if a colleague has done so.
 */
export async function takeBackDelivery(
  tx: SyncTransaction,
  { partId, batchId }: DeliveryOfPart,
): Promise<void> {
  const part = await requireStockedPart(tx, tx.actor.tenantId, partId);
  const delivered = await tx.all(
    sql`SELECT m.branch_id, m.unit_cost, m.document_ref, ${standingPieces} AS standing FROM ${standingMovements} m
        WHERE m.part_id = ${partId} AND m.batch_id = ${batchId} AND m.type = 'purchase' ORDER BY m.occurred_at, m.id`,
    { ...pick(stockMovements, 'branchId', 'unitCost', 'documentRef'), standing: integer() },
  );
  const last = delivered.at(-1);
  if (!last || last.standing <= 0) return;
  const { standing, ...source } = last;
  const taken = { type: 'adjustment', reason: 'other', qty: -standing, batchId, occurredAt: tx.now } as const;
  await moveStock(tx, part, { ...source, ...taken });
  if (part.buyPrice !== source.unitCost) return;
  const before = await readLastPrice(tx, partId);
  // If it was the first, only the server knows what somebody had typed before, if they had.
  const prices = before ? pricesAt(part, before.unitCost!) : { buyPrice: null, avgCost: null };
  // What a colleague's delivery has cost since, unheard of here, stays.
  await tx.update(parts, partId, prices, { meta: { replaced_buy_price: part.buyPrice } });
}

/** How many pieces of its delivery and part the movement `m` stands for: none, once the delivery was taken back. */
const standingPieces: Sql = sql`(SELECT coalesce(sum(other.qty), 0) FROM ${standingMovements} other
  WHERE other.batch_id = m.batch_id AND other.part_id = m.part_id)`;

/** Whether the movement `m` is of a delivery that was taken back, so that its cost counts for nothing. */
export const isTakenBack: Sql = sql`(m.type = 'purchase' AND m.batch_id IS NOT NULL AND ${standingPieces} <= 0)`;

/**
 * What a piece cost when some came last, and when that was. Deliveries that were taken back do not count, nor does the movement
 * `except`.
 */
export function readLastPrice(read: Reader, partId: string, except = '') {
  return read.first(
    sql`SELECT m.unit_cost, m.occurred_at FROM ${standingMovements} m
        WHERE m.part_id = ${partId} AND m.id <> ${except} AND m.type IN ('purchase', 'initial') AND m.unit_cost > 0
          AND NOT ${isTakenBack}
        ORDER BY m.occurred_at DESC, m.id DESC LIMIT 1`,
    pick(stockMovements, 'unitCost', 'occurredAt'),
  );
}
