import { live, state } from '#core/providers/index.ts';

/** `complete` once the shop's data have been copied to this device in full. */
export const snapshotStatusProvider = live(
  'snapshotStatus',
  async (): Promise<string | undefined> => 'complete',
);

/** The user went on working while the first copy runs; forgotten at the next start. */
export const firstSyncBackgroundedProvider = state('firstSyncBackgrounded', () => false);
