import type { Row } from '#core/db/table.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { parts } from '#core/db/tables/parts.ts';
import type { stockMovements } from '#core/db/tables/stock-movements.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { costMethodSetting, unitCostOf } from '#features/parts/data/index.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';

// Members who may not see costs send parts without their cost. The server fills it in.

export async function costOfMovement(
  shop: ShopWriter,
  { type, unitCost, casePartId, partId }: Row<typeof stockMovements>,
): Promise<number | null> {
  // A delivery that cost nothing was a gift.
  if (unitCost || type === 'purchase') return unitCost;
  const line = casePartId === null ? undefined : await shop.read(caseParts, casePartId);
  return line?.buyPrice || costOf(shop, partId);
}

/** The current cost of one piece. Null if it is unknown. */
export async function costOf(shop: ShopWriter, partId: string | null): Promise<number | null> {
  const part = partId === null ? undefined : await shop.read(parts, partId);
  return part
    ? unitCostOf(part, costMethodSetting.of(await readTenantSettings(shop.tx, shop.tenantId)))
    : null;
}
