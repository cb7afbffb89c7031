// What other features may use of this one.

export { casePartLinesProvider } from './data/repair/case-part-lines.ts';
export { lowStockProvider } from './data/stock/low-stock.ts';
export { CasePartsSection } from './parts/repair/case-parts-section.tsx';
export { StockBadge } from './parts/stock-badge.tsx';
export { partPath, partsPath } from './paths.ts';
