// What other features may use of this one.

export { tierPrice } from './data/cart/tier-price.ts';
export {
  type NewSale,
  type NewSaleLine,
  type NewTender,
  type RecordedSale,
  recordSale,
  saleAmounts,
} from './data/record-sale.ts';
export { allowNegativeStockSetting, defaultTierSetting, salesEnabledSetting } from './data/sales-settings.ts';
export { salePath } from './paths.ts';
export { sellAtCounter } from './screens/counter/gallery/sell-device.ts';
export { openSale } from './screens/history/sale/open-sale.tsx';
