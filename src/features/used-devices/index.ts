// The screens and components that other features show, and the paths to them.

export { usedDevicePath } from './paths.ts';
