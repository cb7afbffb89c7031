// For the data and screens of other features, and for the server. No screen loads with it.

export { countedPaper } from './counted-paper.ts';
export type { PrintSubject } from './print-subject.ts';
