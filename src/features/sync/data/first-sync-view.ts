import { appDatabaseProvider } from '#core/db/app-database.ts';
import { integer } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { parts } from '#core/db/tables/parts.ts';
import { live, service } from '#core/providers/index.ts';
import { snapshotStatusProvider } from '#core/sync/first-sync.ts';
import { type SnapshotProgress, snapshotProgressProvider } from '#core/sync/snapshot/snapshot-progress.ts';
import { readState } from '#core/sync/sync-state.ts';
import { deviceClockProvider } from '#core/time/clock.ts';

/** The data that a shop cannot work without, in the order in which the progress is shown. */
const firstSyncSteps = ['customers', 'cases', 'parts'] as const;

type FirstSyncStep = (typeof firstSyncSteps)[number];

export interface FirstSyncView {
  readonly steps: readonly {
    readonly name: FirstSyncStep;
    readonly received: number;
    readonly total: number | undefined;
    readonly done: boolean;
  }[];
  readonly progress: SnapshotProgress | undefined;
  /** Whether people can begin to work. The rest is loaded in the meantime. */
  readonly finished: boolean;
  readonly minutesLeft: number | undefined;
}

interface Situation {
  readonly complete: boolean;
  readonly hasPulled: boolean;
  readonly progress: SnapshotProgress | undefined;
  readonly received: Readonly<Record<FirstSyncStep, number>>;
  readonly now: number;
}

export function firstSyncView({ complete, hasPulled, progress, received, now }: Situation): FirstSyncView {
  const steps = firstSyncSteps.map((name) => {
    const total = progress?.rowCounts[name];
    const done = complete || (total !== undefined && received[name] >= total);
    return { name, received: received[name], total, done };
  });
  // Without a snapshot, the total numbers are unknown. Then the first page of the pull is enough to begin.
  const isCounted = Object.keys(progress?.rowCounts ?? {}).length > 0;
  const essential = steps.filter(({ name }) => name !== 'parts').every(({ done }) => done);
  return {
    steps,
    progress: progress?.phase === 'done' ? undefined : progress,
    finished: complete || essential || (hasPulled && !isCounted),
    minutesLeft: progress && minutesLeft(progress, now),
  };
}

function minutesLeft(
  { phase, bytes, total, downloadStartedAt }: SnapshotProgress,
  now: number,
): number | undefined {
  if (phase !== 'downloading' || !total || downloadStartedAt === undefined || bytes === 0) return undefined;
  const elapsed = now - downloadStartedAt;
  if (elapsed < 3000) return undefined;
  const left = ((total - bytes) * elapsed) / bytes;
  return Math.min(Math.max(Math.ceil(left / 60_000), 1), 999);
}

const receivedProvider = live('firstSyncReceived', (ref) =>
  ref.watch(appDatabaseProvider).watch((read) =>
    read.first(
      sql`SELECT (SELECT count(*) FROM ${customers}) AS customers, (SELECT count(*) FROM ${cases}) AS cases,
                 (SELECT count(*) FROM ${parts}) AS parts`,
      { customers: integer(), cases: integer(), parts: integer() },
    ),
  ),
);

const hasPulledProvider = live('hasPulled', (ref) =>
  ref.watch(appDatabaseProvider).watch(async (read) => (await readState(read, 'pull_cursor')) !== undefined),
);

export const firstSyncViewProvider = service(
  'firstSyncView',
  (ref): FirstSyncView =>
    firstSyncView({
      complete: ref.watch(snapshotStatusProvider).data === 'complete',
      hasPulled: ref.watch(hasPulledProvider).data ?? false,
      progress: ref.watch(snapshotProgressProvider),
      received: ref.watch(receivedProvider).data ?? { customers: 0, cases: 0, parts: 0 },
      now: ref.read(deviceClockProvider)(),
    }),
  { whileWatched: true },
);
