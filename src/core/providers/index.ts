export { Container } from './container.ts';
export * from './provider.ts';
export { ContainerScope, HoldContext, useContainer, useWatch } from './react.tsx';
