/*
 * Checks how a failed call to the server is judged, with the client, the clock and the last sync
 * replaced. A timeout soon after a successful sync still counts as reachable, while a network
 * error does not.
 */
import { expect, it } from 'vitest';
import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { ApiError, type ApiErrorKind } from '#core/api/api-error.ts';
import { Container, override } from '#core/providers/index.ts';
import { syncEngineStatusProvider } from '#core/sync/sync-status.ts';
import { deviceClockProvider } from '#core/time/clock.ts';
import { HOUR, MINUTE } from '#core/time/durations.ts';
import { canReachServer } from './sign-out.ts';

it.each<[string, ApiErrorKind, syncedAgo: number, expected: boolean]>([
  ['a slow line', 'timeout', MINUTE, true],
  ['a line that has been silent for long', 'timeout', HOUR, false],
  ['no line', 'network', MINUTE, false],
])('tells %s from a server out of reach', async (_, kind, syncedAgo, expected) => {
  const call = async () => {
    throw new ApiError(kind, kind);
  };
  const device = new Container([
    override(apiClientProvider, () => ({ call }) as unknown as ApiClient),
    override(deviceClockProvider, () => () => HOUR),
  ]);
  // The clock stands at `HOUR`, so the last sync lies exactly `syncedAgo` back: one minute is
  // within the ten-minute limit, sixty are not.
  device.set(syncEngineStatusProvider, { phase: 'idle', lastSuccessAt: HOUR - syncedAgo });
  expect(await canReachServer(device)).toBe(expected);
});
