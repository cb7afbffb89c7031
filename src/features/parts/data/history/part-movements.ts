/*
 * Reads the stock movements of one part in portions, cut to what the viewer may see. One query
 * joins each movement with its member and its repair, and works out the stock after it and its
 * link to a delivery. Branches and repairs are restricted within the query, while costs are
 * blanked afterwards on the rows that were read.
 */
import { shownReferenceIn } from '#core/codes/case-reference.ts';
import { boolean, nullable, string, uuid } from '#core/db/column.ts';
import { rowsInReach } from '#core/db/conditions.ts';
import { cycleAt } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import { nothing, type Portion, readPortion } from '#core/db/portion.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, sql } from '#core/db/sql.ts';
import { standingMovements } from '#core/db/standing-movements.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { users } from '#core/db/tables/users.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import { type Viewer, visibleTo } from '#core/shop/viewer.ts';
import { isTakenBack } from '../stock/take-back-delivery.ts';
import { stockAfter } from './stock-after.ts';

/**
 * Columns copied straight from the movement. `qtyAfter` is kept apart in `shape`, because the
 * query computes it for the viewer instead of reading the column.
 */
const fields = {
  ...pick(stockMovements, 'id', 'type', 'qty', 'unitCost', 'reason', 'note', 'documentRef'),
  ...pick(stockMovements, 'partId', 'caseId', 'occurredAt'),
};

const shape = {
  ...fields,
  ...pick(stockMovements, 'qtyAfter'),
  caseReference: nullable(string()),
  userName: nullable(string()),
  /** The delivery that brought the pieces, unless it was taken back. */
  standingDeliveryId: nullable(uuid()),
  /** It takes a delivery back. */
  takesBack: boolean(),
};

/** A change of a part's stock. */
export type PartMovement = Shaped<typeof shape>;

/** The changes of a part's stock, latest first. */
export const partMovementsProvider = shopQueryBy('partMovements', nothing, readPartMovements);

export async function readPartMovements(
  read: Reader,
  viewer: Viewer,
  { partId, limit }: { partId: string; limit: number },
): Promise<Portion<PartMovement>> {
  // The visibility of the repair is part of the join, not of `WHERE`: for a hidden repair only the
  // reference becomes null and the movement stays. Branches out of reach, however, remove the row.
  // A `batch_id` marks a delivery on a purchase, and the taking back of one on an adjustment.
  const all = sql`SELECT ${namesOf(fields, 'm')}, ${stockAfter(viewer)} AS qty_after,
          ${shownReferenceIn(cycleAt(sql`m.occurred_at`))} AS case_reference, u.name AS user_name,
          iif(m.type = 'purchase' AND NOT ${isTakenBack}, m.batch_id, NULL) AS standing_delivery_id,
          m.type = 'adjustment' AND m.batch_id IS NOT NULL AS takes_back
        FROM ${standingMovements} m LEFT JOIN ${users} u ON u.id = m.user_id
        LEFT JOIN ${cases} c ON c.id = m.case_id AND ${visibleTo(viewer)}
        WHERE m.part_id = ${partId} AND ${rowsInReach(viewer, 'm')}`;
  // The id settles the order of movements with the same time, so that a limit cuts the list at a
  // definite place.
  return readPortion(read, { all, by: sql`m.occurred_at DESC, m.id DESC`, limit }, async (first) => {
    const rows = await read.all(first, shape);
    return viewer.seesCosts ? rows : rows.map((movement) => ({ ...movement, unitCost: null }));
  });
}
