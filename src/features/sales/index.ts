// The screens and components that other features show, and the paths to them.

export { salePath } from './paths.ts';
export { sellAtCounter } from './screens/counter/gallery/sell-device.ts';
