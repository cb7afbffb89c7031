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

/** When a device did something, by the server's clock. */
export function madeAtOf(operation: PushOperation, { now }: { readonly now: number }): number {
  return instant(operation.client_ts) ?? now;
}

/**
 * When something happened. A device writes down what its own clock shows: with a wrong one, a payment would be missing from
 * its day, and a count would be compared with the stock of another day.
 */
export function byServerClock(
  written: number,
  { client_ts: madeAt }: Pick<PushOperation, 'client_ts'>,
): number {
  const right = instant(madeAt) ?? written;
  return Math.abs(right - written) > WRONG_CLOCK_MS ? right : written;
}
