// For the data and screens of other features, and for the server. No screen loads with it.

export { findPartByCode } from './catalogue/part-detail.ts';
export {
  everyPart,
  filteredBy as partsFilteredBy,
  listParts,
  partMatchesProvider,
} from './catalogue/part-list.ts';
export { categoryName, partCategoriesProvider, partSuppliersProvider } from './catalogue/part-options.ts';
export { type PartSummary, readParts } from './catalogue/part-summary.ts';
export { casePartLinesProvider } from './repair/case-part-lines.ts';
export { lowStockProvider } from './stock/low-stock.ts';
export { moveStock, requirePart } from './stock/move-stock.ts';
export type { StockLevel } from './stock/stock-level.ts';

// Also used by the server.

export { universal } from '../texts.ts';
export { type CompatibleModel, withTypedModel } from './catalogue/compatible-models.ts';
export { hasOpenPrice, sellPriceFromMargin } from './catalogue/part-price.ts';
export { barcodeProblem, partNameProblem, skuProblem } from './catalogue/part-problems.ts';
export { ofSameCount, readBeginnings, uncountedIn } from './counts/same-count.ts';
export { averageCostAfter } from './stock/average-cost.ts';
export { countLowStock } from './stock/low-stock.ts';
export { notStocked, runsShort } from './stock/move-stock.ts';
export { pricesAt } from './stock/receive-stock.ts';
export { availableQty, stockLevelOf } from './stock/stock-level.ts';
export { isTakenBack, readLastPrice } from './stock/take-back-delivery.ts';
export { costMethodSetting, readUnitCosts, unitCostOf } from './stock/unit-cost.ts';
