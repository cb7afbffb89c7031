import { groupBy } from '#core/data/group-by.ts';
import { integer, uuid } from '#core/db/column.ts';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { ofSameCount } from '#features/parts/data/counts/same-count.ts';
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
  const taken = notes.filter(({ id }) => !refused.has(id)).toSorted((a, b) => a.at - b.at);

  const movements = await server.all(sql`SELECT * FROM ${stockMovements}`, stockMovements);
  const qtyAfter = new Map(movements.map((movement) => [movement.id, movement.qtyAfter]));
  const misread = taken.filter(({ id, meta }) => meta?.counted != null && qtyAfter.get(id) !== meta.counted);

  const together = await server.all(
    sql`SELECT line.id, beside.id AS beside_id, line.counted_qty AS found
        FROM ${inventoryCountLines} line JOIN ${inventoryCountLines} beside USING (part_id)
        JOIN ${inventoryCounts} count ON count.id = line.inventory_count_id
        JOIN ${inventoryCounts} other ON other.id = beside.inventory_count_id AND ${ofSameCount('count', 'other')}`,
    { id: uuid(), besideId: uuid(), found: integer() },
  );
  const miscounted = [...groupBy(together, (line) => line.id)].flatMap(([id, lines]) => {
    const ids = new Set(lines.map(({ besideId }) => besideId));
    if ([...ids].some((besideId) => refused.has(besideId))) return [];
    let expected = 0;
    for (const { id: lineId, values, meta } of taken) {
      if (!ids.has(lineId)) continue;
      expected = meta?.more == null ? Number(values.countedQty) : Math.max(0, expected + Number(meta.more));
    }
    const { found } = lines[0]!;
    return found === expected ? [] : [`count line ${id}: ${found} counted, not ${expected}`];
  });
  return [
    ...misread.map(({ id, meta }) => `new quantity ${id}: ${qtyAfter.get(id)}, not ${meta!.counted}`),
    ...miscounted,
  ];
}
