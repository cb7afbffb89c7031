import type { Reader } from '#core/db/database.ts';
import { requireRow } from '#core/db/read-rows.ts';
import type { Row } from '#core/db/table.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import type { NewValues, SyncTransaction, Values } from '#core/sync/sync-writer.ts';
import { withBranchQty } from './branch-stock.ts';

export type StoredPart = Row<typeof parts>;

/** A stock movement. Left out are the columns that `moveStock` fills in from the part. */
export type StockMovement = Omit<
  NewValues<typeof stockMovements>,
  'partId' | 'branchId' | 'qtyAfter' | 'wentNegative' | 'userId'
> & {
  /**
   * The counted quantity of the branch, if this movement corrects the stock to it. `qty` is the difference from the
   * stock known here; the server may know another stock and corrects that.
   */
  readonly counted?: number | undefined;
  /** Where the pieces move, if not in the branch where the member works. */
  readonly branchId?: string | null;
};

export const notStocked = text(
  "Le stock de cette pièce n'est pas suivi.",
  'The stock of this part is not tracked.',
  'مخزون هذه القطعة غير متابَع.',
);

/** The stock of this part is not counted. */
export class PartNotStocked extends ExplainedError {
  override name = 'PartNotStocked';

  constructor(partId: string) {
    super(`PartNotStocked: ${partId}`, notStocked);
  }
}

/** The part's current row. Throws if there is none. */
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
 * Adds pieces to the stock or takes them out. All changes of stock on a device go through this. `part` must have been
 * read in this transaction and have a counted stock; `changes` are written to its row, too.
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
  const { userId } = tx.actor;
  const branchId = movement.branchId ?? tx.actor.branchId;
  const { qty, occurredAt: lastMovementAt } = movement;
  const qtyAfter = part.qtyCache + qty;
  const wentNegative = runsShort(movement, qtyAfter);
  await tx.create(
    stockMovements,
    { ...movement, ...(branchId && { branchId }), partId: part.id, qtyAfter, wentNegative, userId },
    counted === undefined ? {} : { meta: { counted_here: counted } },
  );
  await tx.update(parts, part.id, {
    ...changes,
    qtyCache: qtyAfter,
    ...(branchId && { branchQtyCache: withBranchQty(part, branchId, qty) }),
    lastMovementAt,
  });
}

/**
 * Whether a movement took more pieces than there were. A delivery never does, even if the stock is still negative
 * after it.
 */
export function runsShort(
  { type, qty }: Pick<Row<typeof stockMovements>, 'type' | 'qty'>,
  qtyAfter: number,
): boolean {
  return (qty < 0 || type === 'adjustment') && qtyAfter < 0;
}
