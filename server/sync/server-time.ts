import { WRONG_CLOCK_MS } from '#core/sync/sync-clock.ts';
import { instant } from '#core/sync/wire.ts';
import type { PushOperation } from './operation.ts';

/**
 * The operations of a push with the times at which they were made by the server's clock. `clientTime` is what the clock
 * that they go by showed when they left. Nothing was made later than now.
 */
export function inServerTime(
  operations: readonly PushOperation[],
  clientTime: string | undefined,
  now: number,
): PushOperation[] {
  const difference = now - (instant(clientTime ?? '') ?? now);
  const correction = Math.abs(difference) > WRONG_CLOCK_MS ? difference : 0;
  return operations.map((operation) => {
    const madeAt = Math.min((instant(operation.client_ts) ?? now) + correction, now);
    return { ...operation, client_ts: new Date(madeAt).toISOString() };
  });
}

/** When something happened that a device dates by its own clock: that can be wrong by days. */
export function atRightTime(noted: number, { client_ts: madeAt }: PushOperation): number {
  const time = instant(madeAt) ?? noted;
  return Math.abs(time - noted) > WRONG_CLOCK_MS ? time : noted;
}
