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
import { DAY } from '#core/time/durations.ts';
import { piecesByPart, readReserved } from '#features/cases/data/index.ts';
import { averageCostAfter } from '#features/parts/data/index.ts';
import { type Rule, through } from '../settle.ts';
import { keepBooks } from './stock-books.ts';

type Movement = Row<typeof stockMovements>;

/** The stock of each part in each branch and its average cost, calculated from its movements. */
export const partStock: Rule = {
  follows: [
    through(parts, 'id'),
    through(stockMovements, 'partId'),
    through(inventoryCountLines, 'partId'),
    {
      table: inventoryCounts,
      concerned: (ids) =>
        sql`SELECT DISTINCT part_id AS id FROM ${inventoryCountLines} WHERE inventory_count_id IN ${ids}`,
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
      await shop.updateIfChanged(parts, part, {
        qtyCache: sumOf(own, ({ qty }) => qty),
        branchQtyCache: JSON.stringify(qtyByBranch(own)),
        reservedQtyCache: reserved.get(part.id) ?? 0,
        avgCost: averageCost(own) ?? part.avgCost,
        lastMovementAt: own.at(-1)?.occurredAt ?? null,
      });
    }
  },
};

function qtyByBranch(movements: readonly Movement[]): Record<string, number> {
  const branches = [...groupBy(movements, ({ branchId }) => branchId)].sort(([a], [b]) => (a < b ? -1 : 1));
  return Object.fromEntries(branches.map(([id, moved]) => [id, sumOf(moved, ({ qty }) => qty)]));
}

/** Only purchases change the average cost. */
function averageCost(movements: readonly Movement[]): number | null {
  let qty = 0;
  let averageCost: number | null = null;
  for (const [index, movement] of movements.entries()) {
    const isBought = movement.type === 'purchase' || movement.type === 'initial';
    const came = isBought ? piecesThatCame(movements, index) : 0;
    if (came !== 0 && movement.unitCost !== null) {
      averageCost = averageCostAfter({ qty, averageCost }, { qty: came, unitCost: movement.unitCost });
    }
    qty += movement.qty;
  }
  return averageCost;
}

/** How long people take to notice that they have typed a wrong delivery. */
const NOTICED = 2 * DAY;

/** Whoever types 50 pieces for 5 corrects the stock soon after. What the other 45 would have cost must not count. */
function piecesThatCame(movements: readonly Movement[], delivery: number): number {
  const { qty, occurredAt } = movements[delivery]!;
  let corrected = 0;
  for (let index = delivery + 1; index < movements.length; index++) {
    const later = movements[index]!;
    if (later.type === 'purchase') break;
    const isLoss = later.reason === 'damaged' || later.reason === 'lost';
    // Pieces that turn up after all have come, however late.
    const isInTime = later.qty > 0 || later.occurredAt - occurredAt < NOTICED;
    if (later.type === 'adjustment' && !isLoss && isInTime) corrected += later.qty;
  }
  return corrected < 0 && qty + corrected >= 0 ? qty + corrected : qty;
}

function plannedFor(where: Sql): Sql {
  return sql`SELECT DISTINCT part_id AS id FROM ${caseParts}
      WHERE ${where} AND part_id IS NOT NULL AND state IN ('planned', 'reserved')`;
}
