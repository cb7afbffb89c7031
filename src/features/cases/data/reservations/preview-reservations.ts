import { readRow } from '#core/db/read-rows.ts';
import { isSampleRow } from '#core/db/sample-rows.ts';
import { sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import { addReshapeTables } from '#core/sync/pull/reshape-tables.ts';
import { readStateNumber } from '#core/sync/sync-state.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { piecesByPart, readReserved } from './reserved-parts.ts';

/**
 * Changes a repair, and at once corrects how much of the stock is reserved, as the server will do later. So nobody
 * sells pieces that are planned for a repair, or misses those that are free again.
 */
export async function previewReservations<T>(
  tx: SyncTransaction,
  { id, isDemo }: { readonly id: string; readonly isDemo: boolean },
  change: () => Promise<T>,
): Promise<T> {
  const ofRepair = sql`p.case_id = ${id}`;
  const before = await readReserved(tx, ofRepair);
  const result = await change();
  const after = await readReserved(tx, ofRepair);

  const [had, has] = [piecesByPart(before), piecesByPart(after)];
  for (const partId of new Set([...had.keys(), ...has.keys()])) {
    const more = (has.get(partId) ?? 0) - (had.get(partId) ?? 0);
    // A sample repair must not reserve parts of the real stock.
    if (more === 0 || (isDemo && !(await isSampleRow(tx, partId)))) continue;
    const part = await readRow(tx, parts, tx.actor.tenantId, partId);
    if (!part) continue;
    const reservedQtyCache = Math.max(0, part.reservedQtyCache + more);
    await tx.asServerData().update(parts, partId, { reservedQtyCache });
  }
  // If the server sent this figure before it knew a line that is now removed, its figure never included that line,
  // and it will not send a correction. So the parts are read anew.
  const pulledAt = (await readStateNumber(tx, 'last_pull_at')) ?? 0;
  const isGone = (lineId: string) => !after.some((line) => line.id === lineId);
  if (before.some((line) => line.syncVersion === 0 && line.createdAt <= pulledAt && isGone(line.id))) {
    await addReshapeTables(tx, [parts.name]);
  }
  return result;
}
