import { groupBy } from '#core/data/group-by.ts';
import { integer, nullable, string, uuid } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { instant } from '#core/sync/wire.ts';
import { DAY } from '#core/time/durations.ts';
import { ofSameCount } from '#features/parts/data/index.ts';
import { operations } from '../../store/server-tables.ts';
import type { Rule } from '../settle.ts';

/** What somebody said while they counted: how many there are in all, or how many more. */
interface Said {
  readonly total: number;
  readonly more: number | null;
}

/** What holds is the last number that was typed, and each scan since then, whoever made it. */
function countedInAll(said: readonly Said[]): number {
  return said.reduce((found, { total, more }) => (more === null ? total : Math.max(0, found + more)), 0);
}

const saidShape = {
  lineId: uuid(),
  countedAt: string(),
  total: integer(),
  more: nullable(integer()),
};

/**
 * People who count the same part count it together. Each device has a line of its own until it hears of the others': all of
 * them come to say the same. Who said what is in the operations that they sent.
 */
export const countedTogether: Rule = {
  follows: [
    {
      table: inventoryCountLines,
      concerned: (ids) =>
        sql`SELECT DISTINCT line.id FROM ${inventoryCountLines} changed JOIN ${inventoryCountLines} line USING (part_id)
            JOIN ${inventoryCounts} count ON count.id = line.inventory_count_id
            JOIN ${inventoryCounts} other ON other.id = changed.inventory_count_id AND ${ofSameCount('count', 'other')}
            WHERE changed.id IN ${ids}`,
    },
    // One that is cancelled is no longer counted with the others of its day.
    {
      table: inventoryCounts,
      concerned: (ids) =>
        sql`SELECT DISTINCT line.id FROM ${inventoryCounts} changed JOIN ${inventoryCounts} count
              ON count.tenant_id = changed.tenant_id AND abs(count.started_at - changed.started_at) < ${DAY}
            JOIN ${inventoryCountLines} line ON line.inventory_count_id = count.id WHERE changed.id IN ${ids}`,
    },
  ],
  async bringUpToDate(shop, ids) {
    const said = await shop.tx.all(
      sql`SELECT line.id AS line_id, operation -> 'changes' ->> 'counted_at' AS counted_at,
            operation -> 'changes' ->> 'counted_qty' AS total, operation -> 'meta' ->> 'more' AS more
          FROM ${inventoryCountLines} line JOIN ${inventoryCounts} count ON count.id = line.inventory_count_id
          JOIN ${inventoryCounts} other ON ${ofSameCount('count', 'other')}
          JOIN ${inventoryCountLines} beside ON beside.inventory_count_id = other.id AND beside.part_id = line.part_id
          JOIN ${operations} ON operation ->> 'entity_id' = +beside.id
          WHERE line.id IN ${ids} AND ${operations}.status = 'applied' AND total IS NOT NULL
          ORDER BY operation ->> 'client_ts', op_id`,
      saidShape,
    );
    const ofLine = groupBy(said, ({ lineId }) => lineId);
    for (const line of await shop.find(inventoryCountLines, sql`id IN ${[...ofLine.keys()]}`)) {
      const own = ofLine.get(line.id)!;
      const last = own.at(-1)!;
      const countedAt = instant(last.countedAt) ?? line.countedAt;
      await shop.updateIfChanged(inventoryCountLines, line, { countedQty: countedInAll(own), countedAt });
    }
  },
};
