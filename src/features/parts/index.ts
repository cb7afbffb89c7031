// What other features may use of this one.

export { CasePartsSection } from './components/repair/case-parts-section.tsx';
export { StockBadge } from './components/stock-badge.tsx';
export { stockLevelLabels } from './components/stock-level-badge.tsx';
export { findPartByCode } from './data/catalogue/part-detail.ts';
export {
  everyPart,
  filteredBy as partsFilteredBy,
  listParts,
  partMatchesProvider,
} from './data/catalogue/part-list.ts';
export {
  categoryName,
  partCategoriesProvider,
  partSuppliersProvider,
} from './data/catalogue/part-options.ts';
export { type PartSummary, readParts } from './data/catalogue/part-summary.ts';
export { casePartLinesProvider } from './data/repair/case-part-lines.ts';
export { lowStockProvider } from './data/stock/low-stock.ts';
export { moveStock, requirePart } from './data/stock/move-stock.ts';
export { availableQty, type StockLevel, stockLevelOf } from './data/stock/stock-level.ts';
export { type CostMethod, costMethodSetting, unitCostOf } from './data/stock/unit-cost.ts';
export { partPath, partsPath } from './paths.ts';
