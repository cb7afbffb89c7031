import { appDatabaseProvider } from '#core/db/app-database.ts';
import { live, state } from '#core/providers/index.ts';
import { readState } from './sync-state.ts';

/** `complete` once the shop's data have been copied to this device in full. */
export const snapshotStatusProvider = live('snapshotStatus', (ref) =>
  ref.watch(appDatabaseProvider).watch((read) => readState(read, 'snapshot_status')),
);

/** The user went on working while the first copy runs; forgotten at the next start. */
export const firstSyncBackgroundedProvider = state('firstSyncBackgrounded', () => false);
