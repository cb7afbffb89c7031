import { expect, it, vi } from 'vitest';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { connectivityProvider } from '#core/device/capabilities.ts';
import { Container, override, service } from '#core/providers/index.ts';
import { memoryConnectivity } from '#platform/connectivity.ts';
import type { SyncEngine } from '../sync-engine.ts';
import { wireSyncTriggers } from './sync-triggers.ts';

it('syncs when the network comes, also where there was none at the start', async () => {
  const network = memoryConnectivity();
  network.set(false);
  const engine: Partial<SyncEngine> = { requestSync: vi.fn(async () => {}) };
  const container = new Container([
    override(connectivityProvider, () => network),
    override(appDatabaseProvider, testDatabase),
  ]);
  container.read(service('wired', (ref) => wireSyncTriggers(ref, engine as SyncEngine)));
  network.set(true);
  expect(engine.requestSync).toHaveBeenCalledTimes(1);
  await container.dispose();
});
