import { integer, timestamp, uuid } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { standingMovements } from '#core/db/standing-movements.ts';
import { pick } from '#core/db/table.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { type Rule, through } from '../settle.ts';

const shape = {
  ...pick(caseParts, 'id', 'caseId', 'buyPrice', 'branchId'),
  partId: uuid(),
  surplus: integer(),
  at: timestamp(),
};

/**
 * Corrects the stock if two members marked or removed the same part of a repair before they heard of each other. Pieces
 * that were taken or returned twice are booked back.
 */
export const takenByRepairs: Rule = {
  follows: [through(caseParts, 'id'), through(stockMovements, 'casePartId')],
  async bringUpToDate(shop, ids) {
    // The branch is taken from the latest movement: SQLite takes the other columns from the row with the `max`.
    const lines = await shop.tx.all(
      sql`SELECT l.id, l.case_id, l.part_id, l.buy_price, m.branch_id,
            coalesce(iif(count(*) = 1 AND m.qty < 0, l.deleted_at, NULL), max(m.occurred_at)) AS at,
            -sum(m.qty) - iif(l.state = 'used' AND ${notDeleted('l')}, l.qty, 0) AS surplus
          FROM ${caseParts} l JOIN ${standingMovements} m ON m.case_part_id = l.id
          WHERE l.id IN ${ids} AND l.part_id IS NOT NULL GROUP BY l.id HAVING surplus > 0 OR sum(m.qty) > 0`,
      shape,
    );
    for (const { id: casePartId, caseId, partId, branchId, buyPrice, surplus: qty, at } of lines) {
      const part = await shop.read(parts, partId);
      if (!part?.trackStock) continue;
      const qtyAfter = part.qtyCache + qty;
      await shop.create(stockMovements, {
        partId,
        casePartId,
        caseId,
        branchId,
        qty,
        qtyAfter,
        unitCost: buyPrice || null,
        type: qty > 0 ? 'case_return' : 'case_use',
        wentNegative: qty < 0 && qtyAfter < 0,
        // Dated like the duplicate movement, because a later count has already seen the real stock. A part that was used once
        // comes back only when it is removed, though its member took it for a planned one.
        occurredAt: at,
      });
    }
  },
};
