// What other features may use of this one.

export { usedDevicePath } from './paths.ts';
