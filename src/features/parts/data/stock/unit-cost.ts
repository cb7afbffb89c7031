import type { Reader } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { parts } from '#core/db/tables/parts.ts';
import { readTenantSettings, setting } from '#core/shop/tenant-settings.ts';
import { isEmptyForGood } from '#core/sync/pull/hidden-values.ts';

/** How the cost of a piece in stock is determined: as the average of all purchases, or as the latest price. */
export type CostMethod = 'weightedAverage' | 'lastPurchase';

export const costMethodSetting = setting(
  'stock.cost_method',
  (method): CostMethod => (method === 'weighted_average' ? 'weightedAverage' : 'lastPurchase'),
);

type CostedPart = Pick<Row<typeof parts>, 'trackStock' | 'avgCost' | 'buyPrice'>;

/**
 * The cost of one piece. Null if it is unknown. A part without a counted stock has no average; a service may cost
 * nothing, unless its price `mayArrive` at this device.
 */
export function unitCostOf(
  { trackStock, avgCost, buyPrice }: CostedPart,
  method: CostMethod,
  mayArrive = false,
): number | null {
  if (!trackStock) return buyPrice ?? (mayArrive ? null : 0);
  return method === 'weightedAverage' ? (avgCost ?? buyPrice) : (buyPrice ?? avgCost);
}

/** What a piece costs, as far as this device knows: `const costOf = await readUnitCosts(tx, tenantId)`. */
export async function readUnitCosts(
  read: Reader,
  tenantId: string,
): Promise<(part: CostedPart) => number | null> {
  const [settings, isKnown] = await Promise.all([
    readTenantSettings(read, tenantId),
    isEmptyForGood(read, parts, parts.columns.buyPrice),
  ]);
  return (part) => unitCostOf(part, costMethodSetting.of(settings), !isKnown);
}

/** The same in SQL, for a part `p` with a counted stock. */
export const unitCostBy: Readonly<Record<CostMethod, Sql>> = {
  weightedAverage: sql`coalesce(p.avg_cost, p.buy_price)`,
  lastPurchase: sql`coalesce(p.buy_price, p.avg_cost)`,
};
