import { service, state } from '#core/providers/index.ts';

/** Returns the present time, in milliseconds since the epoch. Always get it from a provider. */
export type Clock = () => number;

/** This device's own clock, for what concerns this device alone, such as how long a PIN is blocked. */
export const deviceClockProvider = service('deviceClock', (): Clock => () => Date.now());

/** How far this device's clock is behind the server's, if it is wrong. The sync sets it. */
export const clockErrorProvider = state('clockError', () => 0);

/** The present time for the whole shop. A payment taken on a device whose clock is a day ahead still counts as today's. */
export const clockProvider = service('clock', (ref): Clock => {
  const deviceClock = ref.read(deviceClockProvider);
  return () => deviceClock() + ref.read(clockErrorProvider);
});
