// What other features may use of this one.

export { CasePartsSection } from './components/repair/case-parts-section.tsx';
export { StockBadge } from './components/stock-badge.tsx';
export { casePartLinesProvider } from './data/repair/case-part-lines.ts';
export { lowStockProvider } from './data/stock/low-stock.ts';
export { partPath, partsPath } from './paths.ts';
