import { service, state } from '#core/providers/index.ts';

/** The present moment, in milliseconds since the epoch. Everything that needs the time gets it from a provider. */
export type Clock = () => number;

/** What this device's own clock shows, for what is measured and kept on it alone: how long a PIN is held back. */
export const deviceClockProvider = service('deviceClock', (): Clock => Date.now);

/** How far the device's clock is behind the server's, where it is wrong. The sync learns it. */
export const clockErrorProvider = state('clockError', () => 0);

/**
 * The present moment for the whole shop: a payment taken on a device whose clock is a day ahead still counts as today's.
 */
export const clockProvider = service('clock', (ref): Clock => {
  const deviceClock = ref.read(deviceClockProvider);
  return () => deviceClock() + ref.read(clockErrorProvider);
});
