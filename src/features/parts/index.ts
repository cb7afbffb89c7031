// What other features may use of this one.

export { CasePartsSection } from './components/repair/case-parts-section.tsx';
export { StockBadge } from './components/stock-badge.tsx';
export { casePartLinesProvider } from './data/repair/case-part-lines.ts';
export { lowStockProvider } from './data/stock/low-stock.ts';
export { moveStock, requirePart } from './data/stock/move-stock.ts';
export { costMethodSetting, unitCostOf } from './data/stock/unit-cost.ts';
export { partPath, partsPath } from './paths.ts';
