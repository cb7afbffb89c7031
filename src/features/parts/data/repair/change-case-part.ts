import { liveRowsOf } from '#core/db/conditions.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { changeCase } from '#features/cases/data/index.ts';
import { requirePart } from '../stock/move-stock.ts';
import { readUnitCosts } from '../stock/unit-cost.ts';
import { moveCasePart } from './move-case-part.ts';

type CasePart = Row<typeof caseParts>;

/** Identifies a part of a repair. */
export type CasePartKey = Pick<CasePart, 'id' | 'caseId'>;

/**
 * Marks a planned part as used. Its pieces leave the stock at their present cost. Does nothing if the part is used
 * already.
 */
export function markCasePartUsed(tx: SyncTransaction, key: CasePartKey): Promise<void> {
  return changeCasePart(tx, key, async (line) => {
    if (line.state !== 'planned' && line.state !== 'reserved') return;
    await tx.update(caseParts, line.id, { state: 'used' });
    if (line.partId === null) return;
    const part = await requirePart(tx, line.tenantId, line.partId);
    const costOf = await readUnitCosts(tx, line.tenantId);
    await moveCasePart(tx, part, { ...line, unitCost: costOf(part) }, 'case_use', tx.now);
  });
}

/**
 * Takes a part off a repair, also after the hand-over. A used one returns to the stock, at the cost that the repair was
 * charged. If a colleague has built the part in since it was on the screen, the member is asked again.
 */
export function removeCasePart(
  tx: SyncTransaction,
  { seen, ...key }: CasePartKey & { readonly seen?: Pick<CasePart, 'state'> | undefined },
): Promise<void> {
  return changeCasePart(tx, key, async (line) => {
    await tx.delete(caseParts, line.id, { seen: seen ?? { state: line.state } });
    if (line.state !== 'used' || line.partId === null) return;
    const part = await requirePart(tx, line.tenantId, line.partId);
    // The server stores a cost of 0 where nobody knows it.
    await moveCasePart(tx, part, { ...line, unitCost: line.buyPrice || null }, 'case_return', tx.now);
  });
}

function changeCasePart(
  tx: SyncTransaction,
  { id, caseId }: CasePartKey,
  work: (line: CasePart) => Promise<void>,
): Promise<void> {
  return changeCase(tx, caseId, async () => {
    const line = await tx.first(
      sql`SELECT * FROM ${caseParts} WHERE id = ${id} AND case_id = ${caseId} AND ${liveRowsOf(tx.actor.tenantId)}`,
      caseParts,
    );
    if (!line) throw new RowMissing(caseParts, id);
    await work(line);
  });
}
