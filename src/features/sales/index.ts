// What other features may use of this one.

export { tierPrice } from './data/cart/tier-price.ts';
export { type NewSale, recordSale } from './data/record-sale.ts';
export { salesEnabledSetting } from './data/sales-settings.ts';
export { salePath } from './paths.ts';
export { sellAtCounter } from './screens/counter/gallery/sell-device.ts';
