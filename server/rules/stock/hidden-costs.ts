import type { Row } from '#core/db/table.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { parts } from '#core/db/tables/parts.ts';
import type { stockMovements } from '#core/db/tables/stock-movements.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { costMethodSetting, unitCostOf } from '#features/parts/data/index.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';

// Not everybody may see what parts cost. What such a member takes has no cost on their device; the shop knows it.

export async function costOfMovement(
  shop: ShopWriter,
  { type, unitCost, casePartId, partId }: Row<typeof stockMovements>,
): Promise<number | null> {
  // What came in for nothing was a gift.
  if (unitCost || type === 'purchase') return unitCost;
  const line = casePartId === null ? undefined : await shop.read(caseParts, casePartId);
  return line?.buyPrice || costOf(shop, partId);
}

/** What one piece costs now; nothing where the shop does not know. */
export async function costOf(shop: ShopWriter, partId: string | null): Promise<number | null> {
  const part = partId === null ? undefined : await shop.read(parts, partId);
  return part
    ? unitCostOf(part, costMethodSetting.of(await readTenantSettings(shop.tx, shop.tenantId)))
    : null;
}
