// What other features may use of this one.

export { findPartByCode } from './data/catalogue/part-detail.ts';
export { partMatchesProvider } from './data/catalogue/part-list.ts';
export type { PartSummary } from './data/catalogue/part-summary.ts';
export { CasePartsSection } from './parts/repair/case-parts-section.tsx';
export { partPath } from './paths.ts';
