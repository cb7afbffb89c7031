import { service } from '#core/providers/index.ts';

/** The present moment, in milliseconds since the epoch. Everything that needs the time gets it from the provider. */
export type Clock = () => number;

export const clockProvider = service('clock', (): Clock => Date.now);
