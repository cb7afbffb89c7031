// What other features may use of this one.

export { quotePath } from './paths.ts';
