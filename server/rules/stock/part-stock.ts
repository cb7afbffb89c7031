/*
 * Brings the cached figures of a part up to date whenever something they depend on has changed.
 * The links in `follows` turn changed rows of several tables into part ids, and `bringUpToDate`
 * recalculates those parts as a whole instead of adding differences. `keepBooks` has to run first,
 * because quantities, average cost and the time of the last movement are all taken from the
 * movements it returns.
 */
import { groupBy, sumOf } from '#core/data/group-by.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { piecesByPart, readReserved } from '#features/cases/data/index.ts';
import { ofSameCount } from '#features/parts/data/index.ts';
import { type Rule, through } from '../settle.ts';
import { averageCostOf } from './average-cost.ts';
import { keepBooks } from './stock-books.ts';

type Movement = Row<typeof stockMovements>;

/** The stock of each part in each branch and its average cost, calculated from its movements. */
export const partStock: Rule = {
  follows: [
    through(parts, 'id'),
    through(stockMovements, 'partId'),
    through(inventoryCountLines, 'partId'),
    // What was found in it, and what another device that took part in it has set to 0.
    {
      table: inventoryCounts,
      // The first half finds parts with a line in the count. The second goes through the
      // corrections of counts that `ofSameCount` matches, which also reaches parts without a line.
      concerned: (ids) =>
        sql`SELECT part_id AS id FROM ${inventoryCountLines} WHERE inventory_count_id IN ${ids}
            UNION SELECT corrected.part_id FROM ${inventoryCounts} other
            JOIN ${inventoryCounts} count ON ${ofSameCount('count', 'other')}
            JOIN ${stockMovements} corrected ON corrected.inventory_count_id = count.id WHERE other.id IN ${ids}`,
    },
    through(caseParts, 'partId'),
    // Pieces are reserved only while their repair is open and its device can be repaired.
    { table: cases, concerned: (ids) => plannedFor(sql`case_id IN ${ids}`) },
    { table: caseItems, concerned: (ids) => plannedFor(sql`case_item_id IN ${ids}`) },
  ],
  async bringUpToDate(shop, ids) {
    const found = await shop.find(parts, sql`id IN ${ids}`);
    const books = await keepBooks(shop, found);
    const reserved = piecesByPart(await readReserved(shop.tx, sql`p.part_id IN ${ids}`));
    for (const part of found) {
      const own = books.get(part.id)!;
      // A part without a calculable average keeps its previous one, and a part without movements
      // gets a stock of 0 and no last time. `own` must be in order of time, because its last entry
      // gives `lastMovementAt`.
      await shop.updateIfChanged(parts, part, {
        qtyCache: sumOf(own, ({ qty }) => qty),
        branchQtyCache: JSON.stringify(qtyByBranch(own)),
        reservedQtyCache: reserved.get(part.id) ?? 0,
        avgCost: averageCostOf(own) ?? part.avgCost,
        lastMovementAt: own.at(-1)?.occurredAt ?? null,
      });
    }
  },
};

function qtyByBranch(movements: readonly Movement[]): Record<string, number> {
  // Sorted by branch, so that equal quantities give the same JSON text in whatever order the
  // branches first appear. Otherwise the part could look changed when it is not.
  const branches = [...groupBy(movements, ({ branchId }) => branchId)].sort(([a], [b]) => (a < b ? -1 : 1));
  return Object.fromEntries(branches.map(([id, moved]) => [id, sumOf(moved, ({ qty }) => qty)]));
}

/**
 * A part on several matching lines is returned once, and lines that name no part are left out.
 */
function plannedFor(where: Sql): Sql {
  return sql`SELECT DISTINCT part_id AS id FROM ${caseParts}
      WHERE ${where} AND part_id IS NOT NULL AND state IN ('planned', 'reserved')`;
}
