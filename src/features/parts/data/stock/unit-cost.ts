import { type Sql, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import type { parts } from '#core/db/tables/parts.ts';
import { setting } from '#core/shop/tenant-settings.ts';

/** How the cost of a piece in stock is determined: as the average of all purchases, or as the latest price. */
export type CostMethod = 'weightedAverage' | 'lastPurchase';

export const costMethodSetting = setting(
  'stock.cost_method',
  (method): CostMethod => (method === 'weighted_average' ? 'weightedAverage' : 'lastPurchase'),
);

/**
 * The cost of one piece. Null if it is unknown. A part without a counted stock has no average; a service may cost
 * nothing.
 */
export function unitCostOf(
  { trackStock, avgCost, buyPrice }: Pick<Row<typeof parts>, 'trackStock' | 'avgCost' | 'buyPrice'>,
  method: CostMethod,
): number | null {
  if (!trackStock) return buyPrice ?? 0;
  return method === 'weightedAverage' ? (avgCost ?? buyPrice) : (buyPrice ?? avgCost);
}

/** The same in SQL, for a part `p` with a counted stock. */
export const unitCostBy: Readonly<Record<CostMethod, Sql>> = {
  weightedAverage: sql`coalesce(p.avg_cost, p.buy_price)`,
  lastPurchase: sql`coalesce(p.buy_price, p.avg_cost)`,
};
