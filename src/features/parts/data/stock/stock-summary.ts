import { integer, money, nullable } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { sumIfKnown } from '#core/db/sum-if-known.ts';
import { parts } from '#core/db/tables/parts.ts';
import { figureQuery } from '#core/shop/figure-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { atLevel } from './stock-level.ts';
import { type CostMethod, costMethodSetting, readUnitCostBy } from './unit-cost.ts';

const shape = {
  partCount: integer(),
  /** Null if the cost of some pieces is unknown, or if this member may not see costs. */
  costValue: nullable(money()),
  saleValue: money(),
  lowCount: integer(),
  outCount: integer(),
};

/** The number and value of all parts in stock. */
export const stockSummaryProvider = figureQuery('stockSummary', undefined, readStockSummary, {
  follows: costMethodSetting,
});

/** Added up by the database. A negative stock is worth nothing. */
export async function readStockSummary(read: Reader, { tenantId, seesCosts }: Viewer, method: CostMethod) {
  const cost = await readUnitCostBy(read, method);
  const qty = sql`iif(p.track_stock, max(p.qty_cache, 0), 0)`;
  const worth = sumIfKnown(sql`${qty} * ${cost}`, sql`${qty} > 0`);
  return read.first(
    sql`SELECT count(*) AS part_count,
          iif(${seesCosts}, ${worth}, NULL) AS cost_value,
          coalesce(sum(${qty} * p.sell_price), 0) AS sale_value,
          count(*) FILTER (WHERE ${atLevel.low}) AS low_count,
          count(*) FILTER (WHERE ${atLevel.out}) AS out_count
        FROM ${parts} p WHERE ${liveRowsOf(tenantId, 'p')} AND p.is_active`,
    shape,
  );
}
