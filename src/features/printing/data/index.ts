// For the data and screens of other features, and for the server. No screen loads with it.

export type { PrintSubject } from './print-subject.ts';
