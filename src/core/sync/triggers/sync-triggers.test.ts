/*
 * Checks what makes the wired triggers call the sync engine, and how far the app's clock follows
 * the server's. The engine is a set of spies with a `status` that a test can change, so no real
 * sync runs. Each test gets a new container with its own database in memory, then moves the
 * network, a provider or the stored state and looks at the effect.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { answersHeardProvider } from '#core/api/hear-answer.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { connectivityProvider } from '#core/device/capabilities.ts';
import { Container, override, service } from '#core/providers/index.ts';
import { clockErrorProvider } from '#core/time/clock.ts';
import { DAY } from '#core/time/durations.ts';
import { acceptVersion, requireUpdate } from '#core/update/app-update.ts';
import { memoryConnectivity } from '#platform/connectivity.ts';
import type { SyncEngine, SyncEngineStatus } from '../sync-engine.ts';
import { writeState } from '../sync-state.ts';
import { wireSyncTriggers } from './sync-triggers.ts';

const network = memoryConnectivity();
const engine = {
  requestSync: vi.fn(async () => {}),
  sync: vi.fn(async () => {}),
  resetBlocked: vi.fn(),
  status: { phase: 'idle' } as SyncEngineStatus,
};
let container: Container;

beforeEach(() => {
  vi.clearAllMocks();
  // The network object outlives each test, so it is put offline before the wiring. Otherwise
  // `set(true)` might be no change at all.
  network.set(false);
  container = new Container([
    override(connectivityProvider, () => network),
    override(appDatabaseProvider, testDatabase),
  ]);
  container.read(service('wired', (ref) => wireSyncTriggers(ref, engine as unknown as SyncEngine)));
});

afterEach(() => container.dispose());

it('syncs when the network comes, also where there was none at the start', () => {
  network.set(true);
  expect(engine.requestSync).toHaveBeenCalledTimes(1);
});

it('syncs at the first answer of the server after it was out of reach, and once it serves this version again', () => {
  // Each step of the count stands for one answer heard. The first comes while the engine is idle
  // and must start nothing; only the one after `offline` does.
  const hear = () => container.set(answersHeardProvider, (count) => count + 1);
  hear();
  expect(engine.requestSync).not.toHaveBeenCalled();
  engine.status = { phase: 'offline' };
  hear();
  expect(engine.requestSync).toHaveBeenCalledTimes(1);

  requireUpdate(container, {});
  expect(engine.resetBlocked).not.toHaveBeenCalled();
  acceptVersion(container);
  expect(engine.resetBlocked).toHaveBeenCalledTimes(1);
});

it('goes by the clock of the server where this one is wrong, and does not follow each of its answers', async () => {
  const learn = (offset: number) =>
    writeState(container.read(appDatabaseProvider), 'clock_offset_ms', offset);
  const correction = () => container.read(clockErrorProvider);
  await learn(-DAY);
  await expect.poll(correction).toBe(-DAY);
  // Only 30 ms from the offset already followed, too little to move the clock again.
  await learn(30 - DAY);
  // A correction that stays the same gives nothing to poll for, so the test waits a while in real
  // time before it looks.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(correction()).toBe(-DAY);
  // An offset of 400 ms counts as a clock that is right, so the correction goes back to 0 instead
  // of to 400.
  await learn(400);
  await expect.poll(correction).toBe(0);
});
