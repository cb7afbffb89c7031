import type { Row } from '#core/db/table.ts';
import type { parts } from '#core/db/tables/parts.ts';
import { type TenantSettings, textSetting } from '#core/settings/tenant-settings.ts';

/** What a piece in stock counts as having cost: the average of all, or what the last ones cost. */
export type CostMethod = 'weightedAverage' | 'lastPurchase';

export function costMethodOf(settings: TenantSettings): CostMethod {
  return textSetting(settings, 'stock.cost_method') === 'weighted_average'
    ? 'weightedAverage'
    : 'lastPurchase';
}

/** A part whose stock nobody counts has no average. */
export function unitCostOf(
  { trackStock, avgCost, buyPrice }: Pick<Row<typeof parts>, 'trackStock' | 'avgCost' | 'buyPrice'>,
  method: CostMethod,
): number {
  if (!trackStock) return buyPrice ?? 0;
  return (method === 'weightedAverage' ? (avgCost ?? buyPrice) : (buyPrice ?? avgCost)) ?? 0;
}
