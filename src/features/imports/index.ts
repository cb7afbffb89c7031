// What other features may use of this one.

export { aboutImports } from './texts.ts';
