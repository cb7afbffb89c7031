import { state } from '#core/providers/index.ts';

type SnapshotPhase = 'preparing' | 'downloading' | 'importing' | 'done';

/** How far the first copy of the shop is. */
export interface SnapshotProgress {
  readonly phase: SnapshotPhase;
  /** How much of the file is on this device. */
  readonly bytes: number;
  readonly total?: number | undefined;
  /** The number of rows by table. Empty while the server prepares the copy. */
  readonly rowCounts: Readonly<Record<string, number>>;
  readonly downloadStartedAt?: number;
}

/** Undefined before the first copy, and when the server has none to give. */
export const snapshotProgressProvider = state<SnapshotProgress | undefined>(
  'snapshotProgress',
  () => undefined,
);
