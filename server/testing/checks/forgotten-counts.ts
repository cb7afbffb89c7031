/*
 * Checks counted quantities in two ways. It first works out the stock after each movement on the
 * server and compares it with what count lines, diary notes and imports say was there. Then it
 * replays the diary's notes in order of time to find what each count line should hold. Notes whose
 * change was refused are dropped before both steps, and with an unsteady clock on any device
 * nothing is checked at all.
 */
import { groupBy } from '#core/data/group-by.ts';
import { integer, uuid } from '#core/db/column.ts';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { standingMovements } from '#core/db/standing-movements.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { ofSameCount } from '#features/parts/data/counts/same-count.ts';
import { importedQuantities } from '../../store/server-tables.ts';
import type { Diary } from '../diary.ts';
import type { SimulatedDevice } from '../simulated-device.ts';

/** Parts whose stock differs from what people counted. */
export async function forgottenCounts(
  server: Database,
  devices: readonly SimulatedDevice[],
  { notes, decisions }: Diary,
): Promise<string[]> {
  // With a changed clock, nobody can tell who counted first.
  if (devices.some(({ isSteady }) => !isSteady)) return [];
  // People do not expect to find changes whose refusal they were told about.
  const refused = new Set(decisions.map(({ id }) => id));
  for (const device of devices) for (const id of await device.refusedRows()) refused.add(id);
  // The replay further down depends on this order, because a full count replaces the earlier total
  // and an addition builds on it.
  const taken = notes.filter(({ id }) => !refused.has(id)).toSorted((a, b) => a.at - b.at);

  const lying = await stockAfterMovements(server);
  const imported = await server.all(sql`SELECT * FROM ${importedQuantities}`, importedQuantities);
  const found = await server.all(
    sql`SELECT m.id, line.counted_qty AS qty FROM ${stockMovements} m
        JOIN ${inventoryCountLines} line USING (inventory_count_id, part_id)`,
    { id: uuid(), qty: integer() },
  );
  // A movement can be named by several sources, and each statement is checked by itself. A count
  // of 0 is kept, as only null and undefined are skipped.
  const said = [
    ...found,
    ...taken.flatMap(({ id, meta }) => (meta?.counted_here == null ? [] : { id, qty: meta.counted_here })),
    ...imported.map(({ movementId: id, qty }) => ({ id, qty })),
  ];
  // Statements whose id is not among the standing movements have nothing to be compared with and
  // are passed over.
  const misread = said.filter(({ id, qty }) => lying.has(id) && lying.get(id) !== qty);

  // Pairs each count line with the lines for the same part that belong to the same count, one
  // result row per pair. The line's own quantity is therefore repeated in each row of its group.
  const together = await server.all(
    sql`SELECT line.id, beside.id AS beside_id, line.counted_qty AS found
        FROM ${inventoryCountLines} line JOIN ${inventoryCountLines} beside USING (part_id)
        JOIN ${inventoryCounts} count ON count.id = line.inventory_count_id
        JOIN ${inventoryCounts} other ON other.id = beside.inventory_count_id AND ${ofSameCount('count', 'other')}`,
    { id: uuid(), besideId: uuid(), found: integer() },
  );
  const miscounted = [...groupBy(together, (line) => line.id)].flatMap(([id, lines]) => {
    const ids = new Set(lines.map(({ besideId }) => besideId));
    // One refused line is enough to leave out the whole group, since the remaining notes no longer
    // explain the total.
    if ([...ids].some((besideId) => refused.has(besideId))) return [];
    let expected = 0;
    for (const { id: lineId, values, meta } of taken) {
      if (!ids.has(lineId)) continue;
      // A note without "more" sets the total, and one with it adds to the total but never goes
      // below zero. Counting 5, then 3 more, gives 8, and then -10 gives 0.
      expected = meta?.more == null ? Number(values.countedQty) : Math.max(0, expected + Number(meta.more));
    }
    // The first row is enough, as the quantity is the same in all of them, and a group has at
    // least one row.
    const { found } = lines[0]!;
    return found === expected ? [] : [`count line ${id}: ${found} counted, not ${expected}`];
  });
  return [...misread.map(({ id, qty }) => `new quantity ${id}: ${lying.get(id)}, not ${qty}`), ...miscounted];
}

/** What lay in its branch after each movement. */
async function stockAfterMovements(server: Database): Promise<ReadonlyMap<string, number>> {
  // Movements without a branch use their stored qty_after. The others get a running sum within
  // part and branch: 5, -2 and 4 give 5, 3 and 7. The id breaks ties, so movements of the same
  // moment do not share one sum.
  const after = await server.all(
    sql`SELECT id, iif(branch_id IS NULL, qty_after,
          sum(qty) OVER (PARTITION BY part_id, branch_id ORDER BY occurred_at, id)) AS qty FROM ${standingMovements}`,
    { id: uuid(), qty: integer() },
  );
  return new Map(after.map(({ id, qty }) => [id, qty]));
}
