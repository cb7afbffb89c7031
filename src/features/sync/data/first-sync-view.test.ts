import { expect, it } from 'vitest';
import type { SnapshotProgress } from '#core/sync/snapshot/snapshot-progress.ts';
import { firstSyncView } from './first-sync-view.ts';

const nothing = { customers: 0, cases: 0, parts: 0 };
const importing: SnapshotProgress = {
  phase: 'importing',
  bytes: 9,
  rowCounts: { customers: 120, cases: 300, parts: 50 },
};

it.each([
  [
    'a customer is missing',
    { progress: importing, received: { ...nothing, customers: 119, cases: 300 } },
    false,
  ],
  [
    'only parts are missing',
    { progress: importing, received: { ...nothing, customers: 120, cases: 300 } },
    true,
  ],
  ['the pull has begun, without a copy', { hasPulled: true }, true],
  ['the pull has begun, after a copy', { hasPulled: true, progress: importing }, false],
  ['nothing has begun', {}, false],
  ['all is here', { complete: true }, true],
])('when %s, people may go on: %#', (_case, situation, finished) => {
  const view = firstSyncView({
    complete: false,
    hasPulled: false,
    progress: undefined,
    received: nothing,
    now: 0,
    ...situation,
  });
  expect(view.finished).toBe(finished);
});

it.each([
  [2_000_000, 8_000_000, 10, 1],
  [1_000_000, 91_000_000, 10, 15],
  [1, 900_000_000, 10, 999],
  [2_000_000, 8_000_000, 2, undefined],
  [0, 8_000_000, 10, undefined],
])('with %d of %d bytes after %d s, says %s minutes', (bytes, total, seconds, expected) => {
  const progress = { phase: 'downloading', bytes, total, rowCounts: {}, downloadStartedAt: 0 } as const;
  const view = firstSyncView({
    complete: false,
    hasPulled: false,
    progress,
    received: nothing,
    now: seconds * 1000,
  });
  expect(view.minutesLeft).toBe(expected);
});
