import { type Sql, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import type { parts } from '#core/db/tables/parts.ts';
import { setting } from '#core/shop/tenant-settings.ts';

/** What a piece in stock counts as having cost: the average of all, or what the last ones cost. */
export type CostMethod = 'weightedAverage' | 'lastPurchase';

export const costMethodSetting = setting(
  'stock.cost_method',
  (method): CostMethod => (method === 'weighted_average' ? 'weightedAverage' : 'lastPurchase'),
);

/**
 * What one piece costs the shop; nothing where that is not known. A part whose stock nobody counts has no average, and
 * may be a service that costs nothing.
 */
export function unitCostOf(
  { trackStock, avgCost, buyPrice }: Pick<Row<typeof parts>, 'trackStock' | 'avgCost' | 'buyPrice'>,
  method: CostMethod,
): number | null {
  if (!trackStock) return buyPrice ?? 0;
  return method === 'weightedAverage' ? (avgCost ?? buyPrice) : (buyPrice ?? avgCost);
}

/** What one piece of the part `p` cost, as SQL: `unitCostOf` for a part that is counted. */
export const unitCostBy: Readonly<Record<CostMethod, Sql>> = {
  weightedAverage: sql`coalesce(p.avg_cost, p.buy_price)`,
  lastPurchase: sql`coalesce(p.buy_price, p.avg_cost)`,
};
