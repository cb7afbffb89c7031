import { readRow } from '#core/db/read-rows.ts';
import { isSampleRow } from '#core/db/sample-rows.ts';
import { sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import { addReshapeTables } from '#core/sync/pull/reshape-tables.ts';
import { readStateNumber } from '#core/sync/sync-state.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { piecesByPart, readReserved } from './reserved-parts.ts';

/**
 * Changes a repair, and what its parts have reserved by as much as the server will: nobody counts on pieces that are
 * planned, nor misses those that were taken or are needed no more.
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
    // A sample repair waits for nothing that is really there.
    if (more === 0 || (isDemo && !(await isSampleRow(tx, partId)))) continue;
    const part = await readRow(tx, parts, tx.actor.tenantId, partId);
    if (!part) continue;
    const reservedQtyCache = Math.max(0, part.reservedQtyCache + more);
    await tx.asServerData().update(parts, partId, { reservedQtyCache });
  }
  // A figure that the server sent meanwhile left out a line that it had not heard of, and may now never hear of.
  const pulledAt = (await readStateNumber(tx, 'last_pull_at')) ?? 0;
  const isGone = (lineId: string) => !after.some((line) => line.id === lineId);
  if (before.some((line) => line.syncVersion === 0 && line.createdAt <= pulledAt && isGone(line.id))) {
    await addReshapeTables(tx, [parts.name]);
  }
  return result;
}
