// The screens and components that other features show, and the paths to them.

export { NoPartFound } from './components/picker/no-part-found.tsx';
export { useNewPart } from './components/picker/use-new-part.ts';
export { CasePartsSection } from './components/repair/case-parts-section.tsx';
export { LeavingParts } from './components/repair/leaving-parts.tsx';
export { StockBadge } from './components/stock-badge.tsx';
export { stockLevelLabels } from './components/stock-level-badge.tsx';
export { partPath, partsPath } from './paths.ts';
