import { readObject } from '#core/data/json.ts';
import type { Reader } from '#core/db/database.ts';
import { requireRow } from '#core/db/read-rows.ts';
import type { Row } from '#core/db/table.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import type { NewValues, SyncTransaction, Values } from '#core/sync/sync-writer.ts';

export type StoredPart = Row<typeof parts>;

/** What is said of a movement; how the stock stands after it follows from the part. */
export type StockMovement = Omit<
  NewValues<typeof stockMovements>,
  'partId' | 'branchId' | 'qtyAfter' | 'wentNegative' | 'userId'
> & {
  /** How many somebody counted. `qty` is what that changes by what is known here; the server knows what others did before. */
  readonly counted?: number | undefined;
};

export const notStocked = text(
  'Le stock de cette pièce n’est pas suivi.',
  'The stock of this part is not tracked.',
  'مخزون هذه القطعة غير متابَع.',
);

/** Nobody counts how many there are of the part. */
export class PartNotStocked extends ExplainedError {
  override name = 'PartNotStocked';

  constructor(partId: string) {
    super(`PartNotStocked: ${partId}`, notStocked);
  }
}

/** The part as it stands at this moment. */
export function requirePart(read: Reader, tenantId: string, partId: string): Promise<StoredPart> {
  return requireRow(read, parts, tenantId, partId);
}

export async function requireStockedPart(
  read: Reader,
  tenantId: string,
  partId: string,
): Promise<StoredPart> {
  const part = await requirePart(read, tenantId, partId);
  if (!part.trackStock) throw new PartNotStocked(partId);
  return part;
}

/**
 * Takes pieces out of the stock or puts some in: the one way in which stock changes on a device. `part` is the row as
 * read in this transaction; `changes` are written to it along with its stock. Only for parts whose stock is tracked.
 *
 *     const part = await requirePart(tx, tx.actor.tenantId, partId);
 *     await moveStock(tx, part, { type: 'case_use', qty: -2, unitCost, caseId, casePartId, occurredAt: now });
 */
export async function moveStock(
  tx: SyncTransaction,
  part: StoredPart,
  { counted, ...movement }: StockMovement,
  changes: Values<typeof parts> = {},
): Promise<void> {
  const { branchId, userId } = tx.actor;
  const { qty, occurredAt: lastMovementAt } = movement;
  const qtyAfter = part.qtyCache + qty;
  const wentNegative = runsShort(movement, qtyAfter);
  await tx.create(
    stockMovements,
    { ...movement, partId: part.id, qtyAfter, wentNegative, userId },
    counted === undefined ? {} : { meta: { counted } },
  );
  await tx.update(parts, part.id, {
    ...changes,
    qtyCache: qtyAfter,
    ...(branchId && { branchQtyCache: withBranchQty(part.branchQtyCache, branchId, qty) }),
    lastMovementAt,
  });
}

/** Whether a movement left too few. What comes in never does, though there may still be too few after it. */
export function runsShort(
  { type, qty }: Pick<Row<typeof stockMovements>, 'type' | 'qty'>,
  qtyAfter: number,
): boolean {
  return (qty < 0 || type === 'adjustment') && qtyAfter < 0;
}

function withBranchQty(stored: string, branchId: string, qty: number): string {
  const branches = readObject(stored);
  return JSON.stringify({ ...branches, [branchId]: (Number(branches[branchId]) || 0) + qty });
}
