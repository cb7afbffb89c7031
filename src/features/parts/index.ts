// What other features may use of this one.

export { partPath } from './paths.ts';
