import { currentSessionProvider, isOffline, syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { pullIssues } from '#core/db/tables/pull-issues.ts';
import { refusedFrom } from '#core/files/uploads/refused-files.ts';
import { live, service, state } from '#core/providers/index.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import { clockErrorProvider, clockProvider } from '#core/time/clock.ts';
import { countWaitingFiles } from './local-shop-data.ts';
import { troubledStates, unansweredStates } from './outbox.ts';
import { signedInWriterProvider } from './rights/signed-in-writer.ts';
import type { SyncEngineStatus } from './sync-engine.ts';

/** Set by the engine. */
export const syncEngineStatusProvider = state<SyncEngineStatus>('syncEngineStatus', () => ({
  phase: 'idle',
}));

/** How far this device and the shop agree, in one word, with the figures behind it. */
export interface SyncStatus {
  readonly state: 'synced' | 'pending' | 'offline' | 'error';
  /** Changes and files that the server does not have yet. */
  readonly pendingCount: number;
  /** Refused actions and files that the signed-in member may settle, and rows of the server that this device could not store. */
  readonly issueCount: number;
  readonly lastSyncedAt: number | undefined;
}

export const outboxPendingCountProvider = live('outboxPendingCount', (ref) => {
  const waiting = sql`${outboxOps} WHERE state IN ${unansweredStates}`;
  return ref.watch(appDatabaseProvider).watch((read) => countRows(read, waiting));
});

/** Photos, other files and unlock codes are sent after the changes that they belong to. */
export const filesPendingCountProvider = live('filesPendingCount', (ref) =>
  ref.watch(appDatabaseProvider).watch(async (read) => {
    const { uploads, codes } = await countWaitingFiles(read);
    return uploads + codes;
  }),
);

export const outboxIssueCountProvider = shopQuery(
  'outboxIssueCount',
  0,
  async (read, viewer, member) => {
    const unsaved = await countRows(read, sql`${pullIssues}`);
    const files = await countRows(read, sql`${attachments} WHERE ${refusedFrom(viewer)}`);
    const refused = await countRows(read, sql`${outboxOps} WHERE state IN ${troubledStates}`);
    if (refused === 0) return unsaved + files;
    // Loaded only when needed, which keeps it out of the start.
    const { listActionsToSettle } = await import('./issues/actions-to-settle.ts');
    return unsaved + files + (await listActionsToSettle(read, viewer, member)).length;
  },
  { follows: signedInWriterProvider },
);

export const syncStatusProvider = service(
  'syncStatus',
  (ref): SyncStatus => {
    if (!ref.watch(syncSessionProvider)) return summarize({ phase: 'idle' }, 0, 0);
    // A member who signed in without the server works offline, even with a network.
    const isAlone = isOffline(ref.watch(currentSessionProvider));
    const status = ref.watch(syncEngineStatusProvider);
    const error = ref.watch(clockErrorProvider);
    // The engine goes by the device's clock, the screens by the shop's. One that has lost the time had it when it last synced.
    const corrected = (at: number) => (at + error > ref.read(clockProvider)() ? at : at + error);
    const lastSuccessAt = status.lastSuccessAt && corrected(status.lastSuccessAt);
    const engine: SyncEngineStatus = { ...status, lastSuccessAt, ...(isAlone && { lastFailure: 'offline' }) };
    const changes = ref.watch(outboxPendingCountProvider).data ?? 0;
    const files = ref.watch(filesPendingCountProvider).data ?? 0;
    return summarize(engine, changes + files, ref.watch(outboxIssueCountProvider).data ?? 0);
  },
  { whileWatched: true },
);

/** Whether the server answers. Screens offer what only it can do while it does. */
export const isOnlineProvider = service(
  'isOnline',
  (ref) => ref.watch(syncStatusProvider).state !== 'offline',
  { whileWatched: true },
);

export function summarize(engine: SyncEngineStatus, pendingCount: number, issueCount: number): SyncStatus {
  const { phase, lastFailure = phase, lastSuccessAt: lastSyncedAt } = engine;
  const figures = { pendingCount, issueCount, lastSyncedAt };
  if (lastFailure === 'offline') return { state: 'offline', ...figures };
  if (lastFailure === 'error' || lastFailure === 'blocked' || issueCount > 0)
    return { state: 'error', ...figures };
  return { state: pendingCount > 0 ? 'pending' : 'synced', ...figures };
}
