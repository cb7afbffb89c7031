// The screens and components that other features show, and the paths to them.

export { CasePartsSection } from './components/repair/case-parts-section.tsx';
export { LeavingParts } from './components/repair/leaving-parts.tsx';
export { StockBadge } from './components/stock-badge.tsx';
export { stockLevelLabels } from './components/stock-level-badge.tsx';
export { partPath, partsPath } from './paths.ts';
