/*
 * Builds the sync's long-lived services out of the app's providers: the API on the HTTP client,
 * the writer on the database, and the engine on both the database and that API. Writer and engine
 * share the clock and the device id. What can change while they live, such as the session, is
 * handed over as a function and read at each call. The engine's results flow back through
 * callbacks that set the status and progress providers.
 */
import { apiClientProvider, appVersionProvider } from '#core/api/api-client-provider.ts';
import {
  currentSessionProvider,
  isOffline,
  serverSessionProvider,
  syncSessionProvider,
} from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { fileStoreProvider } from '#core/device/capabilities.ts';
import { deviceIdProvider } from '#core/device/device-id.ts';
import { service } from '#core/providers/index.ts';
import { ownsLocalData } from './own-local-data.ts';
import { tellOfSkippedRow } from './pull/tell-of-skipped-row.ts';
import { signedInWriterProvider } from './rights/signed-in-writer.ts';
import { snapshotProgressProvider } from './snapshot/snapshot-progress.ts';
import { createSyncApi } from './sync-api.ts';
import { syncClockProvider } from './sync-clock.ts';
import { SyncEngine } from './sync-engine.ts';
import { syncEngineStatusProvider } from './sync-status.ts';
import { createSyncWriter } from './sync-writer.ts';
import { wireSyncTriggers } from './triggers/sync-triggers.ts';

export const syncApiProvider = service('syncApi', (ref) => createSyncApi(ref.watch(apiClientProvider)));

/** The one way to change rows that the shop shares: see `SyncWriter`. */
export const syncWriterProvider = service('syncWriter', (ref) =>
  createSyncWriter({
    database: ref.watch(appDatabaseProvider),
    clock: ref.read(syncClockProvider),
    session: () => ref.read(syncSessionProvider),
    deviceId: ref.read(deviceIdProvider),
    deviceCode: () => ref.read(currentSessionProvider)?.device.deviceCode,
    isOfflineSession: () => isOffline(ref.read(currentSessionProvider)),
    // Without a session this stops at the missing session, and the signed-in writer is not read at
    // all.
    author: () => ref.read(currentSessionProvider) && ref.read(signedInWriterProvider),
  }),
);

/** Runs while somebody watches it, which the app does from its start. */
export const syncEngineProvider = service('syncEngine', (ref) => {
  const engine = new SyncEngine({
    database: ref.watch(appDatabaseProvider),
    api: ref.watch(syncApiProvider),
    clock: ref.read(syncClockProvider),
    deviceId: ref.read(deviceIdProvider),
    appVersion: async () => ref.read(appVersionProvider),
    shopId: () => ref.read(serverSessionProvider)?.tenantId,
    ownsLocalData: () => ownsLocalData(ref),
    skipped: (row) => tellOfSkippedRow(ref, row),
    async loadSnapshot(context) {
      // Once in the life of a device.
      const { loadSnapshot } = await import('./snapshot/load-snapshot.ts');
      // The engine supplies the context; the file store and the progress display are added here,
      // so the engine needs to know neither.
      return loadSnapshot({
        ...context,
        files: ref.read(fileStoreProvider),
        show: (progress) => ref.set(snapshotProgressProvider, progress),
      });
    },
    statusChanged: (status) => ref.set(syncEngineStatusProvider, status),
    async afterSuccess(syncAgain) {
      // Files can wait until the first screen is there.
      const { transfersProvider } = await import('#core/files/transfers.ts');
      // `syncAgain` is handed on, so that the transfers can ask the engine for another round.
      await ref.read(transfersProvider)(syncAgain);
    },
  });
  wireSyncTriggers(ref, engine);
  // Registered before the start, so that an engine dropped while it is still starting is stopped
  // too.
  ref.onDispose(() => engine.stop());
  // Not awaited: whoever reads the provider gets the engine at once, while the start goes on by
  // itself.
  void engine.start();
  return engine;
});
