import { WRONG_CLOCK_MS } from '#core/sync/sync-clock.ts';
import { instant } from '#core/sync/wire.ts';
import type { PushOperation } from '../../sync/operation.ts';

/**
 * When money moved. A device writes down what its own clock shows: with a wrong one, a payment would be missing from its
 * day and its cash session.
 */
export function byServerClock(written: number, { client_ts: madeAt }: PushOperation): number {
  const right = instant(madeAt) ?? written;
  return Math.abs(right - written) > WRONG_CLOCK_MS ? right : written;
}
