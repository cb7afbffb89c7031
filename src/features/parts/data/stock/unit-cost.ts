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
 * The cost of one piece. Null if it is unknown. A part without a counted stock has no average, and a service may cost
 * nothing. While more `mayArrive` at this device, nothing else stands for a missing cost: a delivery that was booked here has
 * a price, but the average with the older pieces is still to come.
 */
export function unitCostOf(
  { trackStock, avgCost, buyPrice }: CostedPart,
  method: CostMethod,
  mayArrive = false,
): number | null {
  const isAverage = trackStock && method === 'weightedAverage';
  const [cost, other] = isAverage ? [avgCost, buyPrice] : [buyPrice, trackStock ? avgCost : 0];
  return cost ?? (mayArrive ? null : other);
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
export async function readUnitCostBy(read: Reader, method: CostMethod): Promise<Sql> {
  const [cost, other] =
    method === 'weightedAverage' ? [sql`p.avg_cost`, sql`p.buy_price`] : [sql`p.buy_price`, sql`p.avg_cost`];
  return (await isEmptyForGood(read, parts, parts.columns.avgCost)) ? sql`coalesce(${cost}, ${other})` : cost;
}
