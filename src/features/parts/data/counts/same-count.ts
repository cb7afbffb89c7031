import { timestamp, uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { DAY } from '#core/time/durations.ts';

/**
 * A condition: two rows are one stock count, as they were in progress at the same time and started less than a day
 * apart. Members join the count in progress, but a device without a connection starts a row of its own.
 */
export function ofSameCount(count: string, other: string): Sql {
  const of = (alias: string, column: string) => new Sql(`${alias}.${column}`);
  const beganBeforeEndOf = (one: string, two: string) =>
    sql`(${of(two, 'status')} = 'in_progress'
         OR ${of(one, 'started_at')} < coalesce(${of(two, 'completed_at')}, ${of(two, 'updated_at')}))`;
  return sql`(${of(count, 'id')} = ${of(other, 'id')} OR (
    ${of(count, 'tenant_id')} = ${of(other, 'tenant_id')} AND ${of(count, 'branch_id')} IS ${of(other, 'branch_id')}
    AND ${of(count, 'status')} <> 'cancelled' AND ${of(other, 'status')} <> 'cancelled'
    AND ${beganBeforeEndOf(count, other)} AND ${beganBeforeEndOf(other, count)}
    AND abs(${of(count, 'started_at')} - ${of(other, 'started_at')}) < ${DAY}))`;
}

/** Selects the ids of all rows of a count that are still in progress. */
export function underWayWith(countId: string): Sql {
  return sql`SELECT other.id FROM ${inventoryCounts} count JOIN ${inventoryCounts} other ON ${ofSameCount('count', 'other')}
              WHERE count.id = ${countId} AND other.status = 'in_progress'`;
}

/** When each of these counts was started, by the first member who took part. */
export async function readBeginnings(
  read: Reader,
  countIds: readonly string[],
): Promise<ReadonlyMap<string, number>> {
  const begun = await read.all(
    sql`SELECT count.id, min(other.started_at) AS began FROM ${inventoryCounts} count
        JOIN ${inventoryCounts} other ON ${ofSameCount('count', 'other')} WHERE count.id IN ${countIds} GROUP BY count.id`,
    { id: uuid(), began: timestamp() },
  );
  return new Map(begun.map(({ id, began }) => [id, began]));
}

/** A condition on parts: they were not counted by anybody. */
export function uncountedIn(countId: string): Sql {
  return sql`is_active AND track_stock AND id NOT IN (
    SELECT line.part_id FROM ${inventoryCounts} count JOIN ${inventoryCounts} other ON ${ofSameCount('count', 'other')}
    JOIN ${inventoryCountLines} line ON line.inventory_count_id = other.id WHERE count.id = ${countId})`;
}
