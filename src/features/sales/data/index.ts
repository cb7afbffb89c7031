// For the data and screens of other features, and for the server. No screen loads with it.

export { quotedPrice } from './cart/tier-price.ts';
export { withUnknownCost } from './history/unknown-cost.ts';
export type { NewSale } from './new-sale.ts';
export { recordSale } from './record-sale.ts';
export { salesEnabledSetting } from './sales-settings.ts';

// Also used by the server.

export { tierPrice } from './cart/tier-price.ts';
export { lossesOfSale, readHeldTenders, readTakenPieces, reversalOf } from './held-by-sale.ts';
export { saleColumns } from './history/sale-export.ts';
export { readSales, type SaleSummary, stillOwed } from './history/sale-summary.ts';
export { filteredBy, type SaleFilter, saleStandings } from './history/sales-of-days.ts';
export { hasUsedDevice } from './sold-devices.ts';
export { voidLock } from './void-sale.ts';
