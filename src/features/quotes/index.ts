// The screens and components that other features show, and the paths to them.

export { quotePath } from './paths.ts';
