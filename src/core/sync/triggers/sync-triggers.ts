import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { answersHeardProvider } from '#core/api/hear-answer.ts';
import { whoAmI } from '#core/api/who-am-i.ts';
import { localWipeProvider } from '#core/auth/local-wipe.ts';
import { serverSessionProvider, syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { integer } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { connectivityProvider, fileStoreProvider } from '#core/device/capabilities.ts';
import type { Ref } from '#core/providers/index.ts';
import { setting } from '#core/shop/tenant-settings.ts';
import { clockErrorProvider, deviceClockProvider } from '#core/time/clock.ts';
import { MINUTE } from '#core/time/durations.ts';
import { appUpdateProvider } from '#core/update/app-update.ts';
import { deleteSnapshotFiles } from '../snapshot/snapshot-files.ts';
import { syncClockProvider } from '../sync-clock.ts';
import type { SyncEngine } from '../sync-engine.ts';
import { RealtimeClient } from './realtime-client.ts';

/** Changes are sent together, this long after the last one. */
const AFTER_CHANGE_MS = 3000;
/** For somebody who comes back to the app, a pass that began this recently is recent enough. */
const AFTER_RESUME_MS = 10_000;
const ASK_AGAIN_MS = 10_000;
/**
 * The measured time differs a little with each answer. Smaller differences are ignored, as each correction reloads all lists
 * that depend on the time.
 */
const SAME_CLOCK_MS = 1000;

/** In minutes, at least 1 and at most 60. */
export const syncIntervalSetting = setting('sync.interval_minutes', 5);

/** Lets the engine sync whenever there is a reason to, until the calling provider is dropped. */
export function wireSyncTriggers(ref: Ref, engine: SyncEngine): void {
  const realtime = new RealtimeClient({
    api: ref.read(apiClientProvider),
    openSocket: (url) => new WebSocket(url),
    onNudge: (version) => void engine.onNudge(version),
    onChange: (isOpen) => (isOpen ? resume(engine) : checkServer(engine)),
    onSilence: () => void engine.onSilence(),
  });
  const isKnown = () => ref.read(serverSessionProvider) !== undefined;
  if (isKnown()) realtime.connect();

  ref.listen(syncSessionProvider, (session) => {
    if (!session) void deleteSnapshotFiles(ref.read(fileStoreProvider)).catch(() => {});
  });
  ref.listen(serverSessionProvider, (session) => {
    realtime.disconnect();
    if (!session) return;
    realtime.connect();
    engine.resetBlocked();
    void engine.requestSync();
  });
  ref.listen(answersHeardProvider, () => resume(engine));
  ref.listen(appUpdateProvider, ({ kind }) => {
    if (kind === 'required') return;
    engine.resetBlocked();
    void engine.sync();
  });
  ref.listen(localWipeProvider, ({ done }) => {
    if (!done) return;
    engine.resetBlocked();
    void engine.requestSync();
  });

  const now = ref.read(deviceClockProvider);
  const onResume = () => {
    if (document.hidden) return realtime.disconnect();
    if (now() - (engine.lastStartedAt ?? 0) >= AFTER_RESUME_MS) void engine.sync();
    if (isKnown()) realtime.connect();
  };
  if (typeof document !== 'undefined') document.addEventListener('visibilitychange', onResume);

  const stops = [
    () => realtime.disconnect(),
    afterLocalChanges(ref, engine),
    correctClock(ref),
    onNetworkChange(ref, engine),
    atIntervals(ref, engine),
    whileOutOfReach(ref, engine),
    () => typeof document !== 'undefined' && document.removeEventListener('visibilitychange', onResume),
  ];
  ref.onDispose(() => {
    for (const stop of stops) stop();
  });
}

function afterLocalChanges(ref: Ref, engine: SyncEngine): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let newest: number | undefined;
  const newestOperation = ref.read(appDatabaseProvider).watch(async (read) => {
    const row = await read.first(sql`SELECT COALESCE(MAX(seq), 0) AS seq FROM ${outboxOps}`, {
      seq: integer(),
    });
    return row?.seq ?? 0;
  });
  const stop = newestOperation(
    (seq) => {
      if (newest !== undefined && seq > newest) {
        clearTimeout(timer);
        timer = setTimeout(() => void engine.sync(), AFTER_CHANGE_MS);
      }
      newest = seq;
    },
    () => {},
  );
  return () => {
    clearTimeout(timer);
    stop();
  };
}

/** Where this device's clock is wrong, the app goes by what the sync knows of the time. */
function correctClock(ref: Ref): () => void {
  const database = ref.read(appDatabaseProvider);
  const clock = ref.read(syncClockProvider);
  const follow = (error: number) =>
    ref.set(clockErrorProvider, (known) => (Math.abs(error - known) < SAME_CLOCK_MS ? known : error));
  const stop = database.watch((read) => clock.latestError(read))(follow, () => {});
  // Somebody may set the clock while there is no connection.
  const timer = setInterval(() => {
    const noticed = clock.noticeChange(database).then(() => clock.error(database));
    noticed.then(follow, () => {});
  }, MINUTE);
  return () => {
    clearInterval(timer);
    stop();
  };
}

/** The connection seems lost: a pass finds out whether the server is gone, so that the app stops saying “synced”. */
function checkServer(engine: SyncEngine): void {
  if (!engine.isWaitingToRetry) void engine.sync();
}

/** The server may be back: syncs at once instead of waiting for the next retry. */
function resume(engine: SyncEngine): void {
  if (engine.status.phase === 'offline') void engine.requestSync();
}

function onNetworkChange(ref: Ref, engine: SyncEngine): () => void {
  const connectivity = ref.read(connectivityProvider);
  let online = connectivity.isOnline();
  return connectivity.watch(() => {
    const now = connectivity.isOnline();
    if (now && !online) void engine.requestSync();
    if (!now && online) checkServer(engine);
    online = now;
  });
}

/**
 * A Wi-Fi gives no sign once it lets this device through its sign-in page, nor does a server that is back. So it is asked, and
 * its first answer starts a sync.
 */
function whileOutOfReach(ref: Ref, engine: SyncEngine): () => void {
  const timer = setInterval(() => {
    if (engine.status.phase !== 'offline' || !ref.read(connectivityProvider).isOnline()) return;
    void ref
      .read(apiClientProvider)
      .call(whoAmI)
      .catch(() => {});
  }, ASK_AGAIN_MS);
  return () => clearInterval(timer);
}

function atIntervals(ref: Ref, engine: SyncEngine): () => void {
  let timer: ReturnType<typeof setTimeout>;
  const arm = () => {
    timer = setTimeout(
      () => {
        if (ref.read(connectivityProvider).isOnline() && !engine.isWaitingToRetry) void engine.sync();
        arm();
      },
      Math.min(60, Math.max(1, ref.read(syncIntervalSetting))) * MINUTE,
    );
  };
  arm();
  return () => clearTimeout(timer);
}
