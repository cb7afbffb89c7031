/*
 * Computes the stock figures of one viewer in a single query over the devices in their reach. The
 * query has no date filter of its own: each figure picks its rows by status, or by a date from the
 * first of the month to today. Costs are always computed, and removed at the end for viewers who
 * may not see them.
 */
import { integer, money, nullable } from '#core/db/column.ts';
import { rowsInReach, within } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { sumIfKnown } from '#core/db/sum-if-known.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import type { Day } from '#core/time/day.ts';
import { todayProvider } from '#core/time/now.ts';
import { customPeriod, periodBounds } from '#core/time/period.ts';

/** The used devices in stock, and this month's purchases and sales. Amounts are in centimes. */
export interface StockFigures {
  readonly inStock: number;
  /**
   * Sum of the asking prices of devices in stock. Reserved ones are left out, and a device without
   * an asking price adds nothing.
   */
  readonly asked: number;
  readonly reserved: number;
  readonly seized: number;
  /**
   * Counts by purchase date alone, so a device bought and sold this month is in both `bought` and
   * `sold`.
   */
  readonly bought: number;
  readonly sold: number;
  /** Undefined for members who may not see costs. */
  readonly costs: Costs | undefined;
}

/** Null where the price of a device is not known here. */
interface Costs {
  readonly inStock: number | null;
  readonly bought: number | null;
  readonly margin: number | null;
}

export const stockFiguresProvider = shopQuery('usedDeviceFigures', undefined, readStockFigures, {
  follows: todayProvider,
});

/**
 * The keys match the column names of the query below, such as `stockCost` for `stock_cost`. A new
 * figure needs both.
 */
const shape = {
  inStock: integer(),
  asked: money(),
  reserved: integer(),
  seized: integer(),
  bought: integer(),
  sold: integer(),
  stockCost: nullable(money()),
  boughtCost: nullable(money()),
  margin: nullable(money()),
};

export async function readStockFigures(read: Reader, viewer: Viewer, today: Day): Promise<StockFigures> {
  // Keeps the year and month of the day: `2031-05-17` becomes `2031-05-01`, the start of the
  // period.
  const month = periodBounds(customPeriod(`${today.slice(0, 8)}01`, today));
  const boughtThen = within(month, sql`purchased_at`);
  const soldThen = sql`status = 'sold' AND ${within(month, sql`sold_at`)}`;
  // The price of the line less its share of the discount on the whole sale.
  const paid = sql`l.line_total - s.discount_amount * l.line_total / max(s.subtotal, 1)`;
  // A line of 10000 in a sale with subtotal 40000 and discount 4000 counts as 9000; a device
  // bought for 7000 then has a margin of 2000. If the line is not found here, the purchase price
  // stands in and the margin is 0.
  const soldFor = sql`coalesce((SELECT ${paid} FROM ${saleLines} l JOIN ${sales} s ON s.id = l.sale_id
                                WHERE l.id = d.sale_line_id), purchase_price)`;
  // An aggregate without GROUP BY returns one row even when no device matches, so the result is
  // there.
  const { stockCost, boughtCost, margin, ...figures } = (await read.first(
    sql`SELECT count(*) FILTER (WHERE status = 'in_stock') AS in_stock,
          coalesce(sum(asking_price) FILTER (WHERE status = 'in_stock'), 0) AS asked,
          ${sumIfKnown(sql`purchase_price`, sql`status = 'in_stock'`)} AS stock_cost,
          count(*) FILTER (WHERE status = 'reserved') AS reserved,
          count(*) FILTER (WHERE status = 'seized') AS seized,
          count(*) FILTER (WHERE ${boughtThen}) AS bought,
          ${sumIfKnown(sql`purchase_price`, boughtThen)} AS bought_cost,
          count(*) FILTER (WHERE ${soldThen}) AS sold,
          ${sumIfKnown(sql`${soldFor} - purchase_price`, soldThen)} AS margin
        FROM ${usedDevices} d WHERE ${rowsInReach(viewer, 'd')}`,
    shape,
  ))!;
  return {
    ...figures,
    costs: viewer.seesCosts ? { inStock: stockCost, bought: boughtCost, margin } : undefined,
  };
}
