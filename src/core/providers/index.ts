export { Container } from './container.ts';
export * from './provider.ts';
export { ContainerScope, Kept, useContainer, useWatch } from './react.tsx';
