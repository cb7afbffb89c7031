import { isSampleRow } from '#core/db/sample-rows.ts';
import type { Row } from '#core/db/table.ts';
import type { caseParts } from '#core/db/tables/case-parts.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { moveStock, type StoredPart } from '../stock/move-stock.ts';

interface MovedCasePart extends Pick<Row<typeof caseParts>, 'id' | 'caseId' | 'qty'> {
  /** The cost of one piece. Null if unknown. */
  readonly unitCost: number | null;
}

/** Takes parts for a repair out of the stock, or returns them. */
export async function moveCasePart(
  tx: SyncTransaction,
  part: StoredPart,
  { id: casePartId, caseId, qty, unitCost }: MovedCasePart,
  type: 'case_use' | 'case_return',
  occurredAt: number,
): Promise<void> {
  if (!part.trackStock) return;
  // A sample repair must not use real stock.
  if ((await isSampleRow(tx, caseId)) && !(await isSampleRow(tx, part.id))) return;
  const moved = type === 'case_use' ? -qty : qty;
  await moveStock(tx, part, { type, qty: moved, unitCost, casePartId, caseId, occurredAt });
}
