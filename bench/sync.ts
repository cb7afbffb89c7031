import { performance } from 'node:perf_hooks';
import { deviceOverrides } from '#app/start/device-overrides.ts';
import { apiBaseUrlProvider } from '#core/api/api-client-provider.ts';
import { Container, override } from '#core/providers/index.ts';
import { snapshotProgressProvider } from '#core/sync/snapshot/snapshot-progress.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import type { Device } from '#platform/device.ts';
import { signIn } from '../server/testing/sign-in.ts';
import { touchRepairs } from './busy-shop.ts';
import { report } from './report.ts';
import { withBusyShop } from './run-busy-shop.ts';

const CUSTOMERS = 10_000;
const CHANGED = 5000;

/** A new device of a busy shop: how long until it can be used, and whether it can be touched meanwhile. */
export async function measureSync(build: string, device: Device): Promise<void> {
  await withBusyShop(build, CUSTOMERS, async (address, database) => {
    const app = new Container([...deviceOverrides(device), override(apiBaseUrlProvider, () => address)]);
    try {
      await signIn(app, 'owner');
      const engine = app.read(syncEngineProvider);
      const firstByte = firstByteOf(app);
      const pauseOfCopy = await longestPause(() => engine.requestSync());
      const copy = performance.now() - (await firstByte);
      report('the first copy of 100,000 rows, from its first byte', copy / 1000, 's', 15);
      await touchRepairs(database, CHANGED);
      const started = performance.now();
      const pauseOfPull = await longestPause(() => engine.requestSync());
      report('a pull of 5,000 changed repairs', (performance.now() - started) / 1000, 's', 2);
      const pause = Math.max(pauseOfCopy, pauseOfPull);
      report('the longest that the page did not answer meanwhile', pause, 'ms', 50);
      if (engine.status.phase !== 'idle') throw engine.status.lastError;
    } finally {
      await app.dispose();
    }
  });
}

/** When the server had the copy ready. */
function firstByteOf(app: Container): Promise<number> {
  return new Promise((resolve) => {
    const stop = app.listen(snapshotProgressProvider, (progress) => {
      if (progress?.phase !== 'downloading') return;
      resolve(performance.now());
      stop();
    });
  });
}

/** The longest stretch of work between two chances to react to a touch; waiting for the host or the disk is none. */
async function longestPause(work: () => Promise<unknown>): Promise<number> {
  let busy = performance.eventLoopUtilization().active;
  let longest = 0;
  const timer = setInterval(() => {
    const now = performance.eventLoopUtilization().active;
    longest = Math.max(longest, now - busy);
    busy = now;
  }, 1);
  await work();
  clearInterval(timer);
  return longest;
}
