export { Container } from './container.ts';
export { liveBy } from './live-by.ts';
export * from './provider.ts';
