import { localWipeProvider } from '#core/auth/local-wipe.ts';
import { isJsonObject, readJson } from '#core/data/json.ts';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { type Ref, state } from '#core/providers/index.ts';

const outcomes = [
  'done',
  /** The chosen folder could not be written to, so the backup is in the app's own. */
  'doneInFallback',
  'needsPassword',
  'failed',
] as const;

type AutoBackupOutcome = (typeof outcomes)[number];

export interface AutoBackupLastRun {
  /** In milliseconds since the epoch, by the shop's time. */
  readonly at: number;
  readonly outcome: AutoBackupOutcome;
  /** The backup's path, if there is one. */
  readonly path?: string | undefined;
}

const key = 'local_backup.last_run';

/** How the last automatic backup went; undefined before the first. */
export const autoBackupLastRunProvider = state('autoBackupLastRun', (ref): AutoBackupLastRun | undefined => {
  ref.watch(localWipeProvider);
  return readRun(readJson(ref.read(preferencesStoreProvider).read(key)));
});

export async function noteRun(ref: Pick<Ref, 'read' | 'set'>, run: AutoBackupLastRun): Promise<void> {
  ref.set(autoBackupLastRunProvider, run);
  const { at, outcome, path = null } = run;
  await ref.read(preferencesStoreProvider).write(key, JSON.stringify({ at, outcome, path }));
}

function readRun(stored: unknown): AutoBackupLastRun | undefined {
  if (!isJsonObject(stored) || !Number.isInteger(stored.at)) return undefined;
  const outcome = outcomes.find((one) => one === stored.outcome) ?? 'failed';
  return {
    at: stored.at as number,
    outcome,
    path: typeof stored.path === 'string' ? stored.path : undefined,
  };
}
