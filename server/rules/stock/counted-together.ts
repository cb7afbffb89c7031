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

/** One entry in a count: either the new total, or how many `more` pieces were scanned. */
interface Said {
  readonly total: number;
  readonly more: number | null;
}

/** The last total that was typed, plus everything that anybody has scanned since. */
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
 * Adds up what several people count of the same part at the same time. Each device has its own line, and all lines get
 * the common total. The single entries are taken from the operations that the devices sent.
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
    // A cancelled count no longer adds to the others.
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
