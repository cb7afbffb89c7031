// What other features may use of this one.

export { findPartByCode } from './data/catalogue/part-detail.ts';
export { partMatchesProvider } from './data/catalogue/part-list.ts';
export type { PartSummary } from './data/catalogue/part-summary.ts';
export { partPath } from './paths.ts';
