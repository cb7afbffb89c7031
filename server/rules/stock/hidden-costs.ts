import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { costMethodSetting, unitCostOf } from '#features/parts/data/index.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { averageCostOf, withoutTakenBack } from './average-cost.ts';

// Members who may not see costs send parts without their cost. The server fills it in.

export async function costOfMovement(
  shop: ShopWriter,
  { type, unitCost, casePartId, partId, occurredAt }: Row<typeof stockMovements>,
): Promise<number | null> {
  // A delivery that cost nothing was a gift.
  if (unitCost || type === 'purchase') return unitCost;
  const line = casePartId === null ? undefined : await shop.read(caseParts, casePartId);
  return line?.buyPrice || costOf(shop, partId, occurredAt);
}

/** The cost of one piece, now or when it was taken. Null if it is unknown. */
export async function costOf(shop: ShopWriter, partId: string | null, at?: number): Promise<number | null> {
  const part = partId === null ? undefined : await shop.read(parts, partId);
  if (!part) return null;
  const method = costMethodSetting.of(await readTenantSettings(shop.tx, shop.tenantId));
  const former = at === undefined ? undefined : await formerCosts(shop, part.id, at);
  return (former && unitCostOf({ ...part, ...former }, method)) || unitCostOf(part, method);
}

/** What a part cost by its deliveries until then. Undefined if none came since: its present cost is that of then. */
async function formerCosts(shop: ShopWriter, partId: string, at: number) {
  const movements = withoutTakenBack(await shop.find(stockMovements, sql`part_id = ${partId}`));
  if (!movements.some(({ type, occurredAt }) => type === 'purchase' && occurredAt > at)) return undefined;
  const earlier = movements
    .filter(({ occurredAt }) => occurredAt <= at)
    .sort((one, other) => one.occurredAt - other.occurredAt);
  const last = earlier.findLast(
    ({ type, unitCost }) => unitCost && (type === 'purchase' || type === 'initial'),
  );
  return { buyPrice: last?.unitCost ?? null, avgCost: averageCostOf(earlier) };
}
