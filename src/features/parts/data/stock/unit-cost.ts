import type { Row } from '#core/db/table.ts';
import type { parts } from '#core/db/tables/parts.ts';
import { setting } from '#core/shop/tenant-settings.ts';

/** What a piece in stock counts as having cost: the average of all, or what the last ones cost. */
export type CostMethod = 'weightedAverage' | 'lastPurchase';

export const costMethodSetting = setting(
  'stock.cost_method',
  (method): CostMethod => (method === 'weighted_average' ? 'weightedAverage' : 'lastPurchase'),
);

/** A part whose stock nobody counts has no average. */
export function unitCostOf(
  { trackStock, avgCost, buyPrice }: Pick<Row<typeof parts>, 'trackStock' | 'avgCost' | 'buyPrice'>,
  method: CostMethod,
): number {
  if (!trackStock) return buyPrice ?? 0;
  return (method === 'weightedAverage' ? (avgCost ?? buyPrice) : (buyPrice ?? avgCost)) ?? 0;
}
