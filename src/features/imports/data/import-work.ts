import type { DuplicateStrategy } from '#core/codes/imports.ts';
import { DAY } from '#core/time/durations.ts';
import type { ImportUpload, SeenImport } from './import-api.ts';
import type { ImportJob, ImportMapping, ImportRow } from './import-job.ts';

/** What the user decides before an import. */
export interface ImportChoices {
  readonly mapping: ImportMapping;
  readonly duplicates: DuplicateStrategy;
  readonly updatesQuantities: boolean;
}

/** The state of the import page. The server does the work, so a page that was closed or reloaded can continue. */
export interface ImportWork {
  readonly type?: ImportJob['type'] | undefined;
  /** A file that is being sent, until the server answers. */
  readonly sending?: ImportUpload | undefined;
  readonly job?: ImportJob | undefined;
  /** The file of the current import, if it was sent from this page. */
  readonly upload?: ImportUpload | undefined;
  readonly choices?: ImportChoices | undefined;
  readonly rows?: readonly ImportRow[] | undefined;
  /** Whether the user went back to the columns after the check. */
  readonly isBackAtColumns?: boolean;
  /** Whether the user has asked to undo the import, and it has not begun yet. */
  readonly isUndoing?: boolean;
  readonly problem?: ImportProblem | undefined;
  /** Whether the answer to the last request got lost, so that its result is unknown. */
  readonly isInDoubt?: boolean;
  /** The previous import. */
  readonly last?: ImportJob | undefined;
}

interface ImportProblem {
  readonly error: unknown;
  /** Whether the problem is only a missing connection, which can end by itself. */
  readonly passes: boolean;
}

export const importSteps = ['type', 'upload', 'mapping', 'preview', 'summary'] as const;

export type ImportStep = (typeof importSteps)[number];

export function stepOf({ type, job, rows, isBackAtColumns }: ImportWork): ImportStep {
  if (!job) return type ? 'upload' : 'type';
  if (job.status === 'ready') return rows && !isBackAtColumns ? 'preview' : 'mapping';
  return ['pending', 'mapping', 'validating'].includes(job.status) ? 'mapping' : 'summary';
}

/** The unfinished import, if there is one. */
export function openImport(jobs: readonly ImportJob[]): ImportJob | undefined {
  return jobs.find(({ status }) => ['mapping', 'validating', 'ready', 'running'].includes(status));
}

/** Updates the state of the page after an answer from the server. */
export function takeIn(work: ImportWork, { job, rows }: SeenImport): ImportWork {
  const isNew = job.id !== work.job?.id;
  const hasMoved = isNew || job.status !== work.job?.status;
  return {
    ...work,
    type: job.type,
    job,
    ...(isNew && { upload: work.sending, sending: undefined }),
    ...((isNew || job.status === 'validating') && { rows: undefined, isBackAtColumns: false }),
    ...(rows && { rows }),
    // Keeps the user's choices while the server is asked for its progress.
    choices: isNew || (hasMoved && job.status === 'mapping') ? choicesOf(job) : work.choices,
    isUndoing: work.isUndoing && !hasMoved && !isLeftAlone(work, job),
    problem: hasMoved || work.problem?.passes ? undefined : work.problem,
    isInDoubt: false,
  };
}

/** Whether a requested undo did not reach the server or has failed, so that it must be offered again. */
function isLeftAlone({ isInDoubt }: ImportWork, { status, canBeUndone }: ImportJob): boolean {
  return canBeUndone && (isInDoubt === true || status === 'failed');
}

function choicesOf({ mapping, duplicates, updatesQuantities }: ImportJob): ImportChoices {
  return { mapping, duplicates, updatesQuantities };
}

/** How long to wait before asking the server for its progress. Undefined if it is waiting for the user. */
export function pauseBeforeLook({ job, isUndoing, isInDoubt }: ImportWork): number | undefined {
  if (!job) return undefined;
  if (isInDoubt) return 5000;
  return isUndoing || job.status === 'validating' || job.status === 'running' ? 1000 : undefined;
}

/** Matches a column to a field, which is taken from any other column. An empty field leaves the column out. */
export function mapColumn(mapping: ImportMapping, column: string, field: string): ImportMapping {
  const others = Object.entries(mapping).filter(([name, key]) => name === column || key !== field);
  const changed = Object.fromEntries([...others, [column, field]]);
  if (!field) delete changed[column];
  return changed;
}

/** Required fields that have no column yet. */
export function missingFields({ fields }: ImportJob, mapping: ImportMapping): readonly string[] {
  const filled = Object.values(mapping);
  return fields.flatMap(({ key, required }) => (required && !filled.includes(key) ? [key] : []));
}

/** The last day on which the import can be undone. */
export function undoableUntil({ canBeUndone, finishedAt }: ImportJob): number | undefined {
  return canBeUndone && finishedAt !== undefined ? finishedAt + 7 * DAY : undefined;
}

/** The last finished import, which can be undone or may have refused rows. */
export function lastImport(jobs: readonly ImportJob[]): ImportJob | undefined {
  return jobs.find(({ status }) => ['completed', 'failed', 'undone'].includes(status));
}

/** The state of the page for another import. */
export function restart({ job, last }: ImportWork): ImportWork {
  return { last: lastImport(job ? [job] : []) ?? last };
}
