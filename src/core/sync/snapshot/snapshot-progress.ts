import { state } from '#core/providers/index.ts';

type SnapshotPhase = 'preparing' | 'downloading' | 'importing' | 'done';

/** How far the first copy of the shop is. */
export interface SnapshotProgress {
  readonly phase: SnapshotPhase;
  /** What of the file is on this device. */
  readonly bytes: number;
  readonly total?: number | undefined;
  /** What the copy holds, by table. Empty while the server prepares it. */
  readonly rowCounts: Readonly<Record<string, number>>;
  readonly downloadStartedAt?: number;
}

/** Nothing before the first copy, and when the server has none to give. */
export const snapshotProgressProvider = state<SnapshotProgress | undefined>(
  'snapshotProgress',
  () => undefined,
);
