/*
 * Reads what partStatisticsOf needs to know of one part: its stock movements, and the pieces sold
 * over the counter or used in repairs. Both queries keep to the rows in the viewer's reach and set
 * no limit of time, since the choice of the twelve months is left to the calculation.
 */
import { integer, money, timestamp } from '#core/db/column.ts';
import { notDeleted, rowsInReach } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { standingMovements } from '#core/db/standing-movements.ts';
import { pick } from '#core/db/table.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { service } from '#core/providers/index.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import type { Day } from '#core/time/day.ts';
import { todayProvider } from '#core/time/now.ts';
import { shopZoneProvider, type Zone } from '#core/time/zone.ts';
import { isTakenBack } from '../stock/take-back-delivery.ts';
import { type PartStatistics, partStatisticsOf } from './part-statistics.ts';
import { stockAfter } from './stock-after.ts';

/** The statistics of a part. Undefined while nobody is signed in. */
export const partStatisticsProvider = shopQueryBy('partStatistics', undefined, readPartStatistics, {
  follows: service('partStatisticsDay', (ref) => ({
    today: ref.watch(todayProvider),
    zone: ref.watch(shopZoneProvider),
  })),
});

/**
 * The twelve months end with the month of `today`: 2025-01-15 gives 2024-02 to 2025-01. `zone`
 * decides to which month a moment near midnight belongs.
 */
export async function readPartStatistics(
  read: Reader,
  viewer: Viewer,
  partId: string,
  { today, zone }: { today: Day; zone?: Zone },
): Promise<PartStatistics> {
  // Older movements are read too, because the stock at the start of the year follows from them.
  // The order must stay the same as in the window of stockAfter, with the id deciding between
  // equal times, or qty_after would not fit the sequence of the rows. A hidden cost, or that of a
  // delivery taken back, becomes NULL: the pieces still count in the stock, but not in the average
  // buy price.
  const movements = await read.all(
    sql`SELECT m.occurred_at AS at, m.type, m.qty, ${stockAfter(viewer)} AS qty_after,
          iif(${viewer.seesCosts} AND NOT ${isTakenBack}, m.unit_cost, NULL) AS unit_cost
        FROM ${standingMovements} m WHERE m.part_id = ${partId} AND ${rowsInReach(viewer, 'm')}
        ORDER BY m.occurred_at, m.id`,
    { at: timestamp(), ...pick(stockMovements, 'type', 'qty', 'qtyAfter', 'unitCost') },
  );
  // UNION ALL keeps equal rows: two lines of one sale with 1 piece at 1000 each have the same
  // time, quantity and price, and UNION would make them one. The names of the columns come from
  // the first SELECT. Planned parts have brought in nothing yet, so only used ones are read.
  const sold = await read.all(
    sql`SELECT s.sold_at AS at, l.qty, l.unit_price AS price FROM ${saleLines} l JOIN ${sales} s ON s.id = l.sale_id
        WHERE l.part_id = ${partId} AND ${notDeleted('l')} AND ${rowsInReach(viewer, 's')} AND s.voided_at IS NULL
        UNION ALL
        SELECT COALESCE(p.used_at, p.created_at), p.qty, p.sell_price FROM ${caseParts} p
        WHERE p.part_id = ${partId} AND ${rowsInReach(viewer, 'p')} AND p.state = 'used'`,
    { at: timestamp(), qty: integer(), price: money() },
  );
  return partStatisticsOf({ movements, sales: sold }, today, zone);
}
