import { sameValue } from '#core/data/same-value.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import type { PartSummary } from './part-summary.ts';

/** The fields of a part that can be edited. */
export type PartValues = Pick<
  PartSummary,
  | 'name'
  | 'sku'
  | 'barcode'
  | 'partCategoryId'
  | 'supplierId'
  | 'compatibleModels'
  | 'unit'
  | 'buyPrice'
  | 'sellPrice'
  | 'sellPriceSemiWholesale'
  | 'sellPriceWholesale'
  | 'quality'
  | 'brand'
  | 'packQty'
  | 'priceMode'
  | 'marginBp'
  | 'alertThreshold'
  | 'reorderQty'
  | 'location'
  | 'isActive'
  | 'trackStock'
>;

export const emptyPart: PartValues = {
  name: '',
  sku: null,
  barcode: null,
  partCategoryId: null,
  supplierId: null,
  compatibleModels: [],
  unit: 'piece',
  quality: null,
  brand: null,
  location: null,
  packQty: 1,
  priceMode: 'fixed',
  buyPrice: null,
  sellPrice: 0,
  marginBp: null,
  sellPriceSemiWholesale: null,
  sellPriceWholesale: null,
  alertThreshold: 0,
  reorderQty: null,
  isActive: true,
  trackStock: true,
};

type Request = Readonly<Record<string, unknown>>;

/**
 * A part in the format of the server. Left out are values that the server works out itself (an empty SKU, a price by
 * margin) and those that this member may not see.
 */
export function partRequest(part: PartValues, seesCosts: boolean): Request {
  const { priceMode, buyPrice, marginBp } = part;
  const isOpen = priceMode === 'open';
  const sku = trimToNull(part.sku);
  return {
    name: part.name.trim(),
    ...(sku !== null && { sku }),
    barcode: trimToNull(part.barcode),
    part_category_id: part.partCategoryId,
    supplier_id: part.supplierId,
    compatible_models: part.compatibleModels,
    unit: part.unit,
    ...(seesCosts && buyPrice !== null && { buy_price: buyPrice }),
    ...(priceMode !== 'margin' && { sell_price: isOpen ? 0 : part.sellPrice }),
    sell_price_semi_wholesale: isOpen ? null : part.sellPriceSemiWholesale,
    sell_price_wholesale: isOpen ? null : part.sellPriceWholesale,
    quality: part.quality,
    brand: trimToNull(part.brand),
    pack_qty: part.packQty,
    price_mode: priceMode,
    ...(seesCosts && priceMode === 'margin' && marginBp !== null && { margin_bp: marginBp }),
    alert_threshold: part.alertThreshold,
    reorder_qty: part.reorderQty,
    location: trimToNull(part.location),
    is_active: part.isActive,
    track_stock: part.trackStock,
  };
}

const prices = ['sell_price', 'margin_bp', 'buy_price'];

/** The fields that differ from the stored part. If a price is among them, `price_mode` is sent, too. */
export function partChanges(edited: PartValues, stored: PartValues, seesCosts: boolean): Request {
  const before = partRequest(stored, seesCosts);
  const after = partRequest(edited, seesCosts);
  const changes = Object.fromEntries(
    Object.entries(after).filter(([name, value]) => !sameValue(value, before[name] ?? null)),
  );
  // An emptied buying price is sent as null: unknown.
  if ('buy_price' in before && !('buy_price' in after)) changes.buy_price = null;
  const changesPrice = prices.some((name) => name in changes);
  return changesPrice ? { ...changes, price_mode: after.price_mode } : changes;
}
