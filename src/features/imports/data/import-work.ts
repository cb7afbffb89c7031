import type { DuplicateStrategy } from '#core/codes/imports.ts';
import { DAY } from '#core/time/durations.ts';
import type { ImportUpload, SeenImport } from './import-api.ts';
import type { ImportJob, ImportMapping, ImportRow } from './import-job.ts';

/** What somebody decides about an import before it runs. */
export interface ImportChoices {
  readonly mapping: ImportMapping;
  readonly duplicates: DuplicateStrategy;
  readonly updatesQuantities: boolean;
}

/** An import as its page holds it. The server does the work, so a page that was closed or reloaded finds it again. */
export interface ImportWork {
  readonly type?: ImportJob['type'] | undefined;
  /** A file that the server has not answered to. */
  readonly sending?: ImportUpload | undefined;
  readonly job?: ImportJob | undefined;
  /** The file that the job is about, where this page has sent it. */
  readonly upload?: ImportUpload | undefined;
  readonly choices?: ImportChoices | undefined;
  readonly rows?: readonly ImportRow[] | undefined;
  /** The columns show again although they are checked. */
  readonly isBackAtColumns?: boolean;
  /** An undo was asked for and has not shown yet. */
  readonly isUndoing?: boolean;
  readonly problem?: ImportProblem | undefined;
  /** Something was asked of the server, and nobody knows what became of it. */
  readonly isInDoubt?: boolean;
  /** The import before this one. */
  readonly last?: ImportJob | undefined;
}

interface ImportProblem {
  readonly error: unknown;
  /** It is over as soon as the server answers again. */
  readonly passes: boolean;
}

export const importSteps = ['type', 'upload', 'mapping', 'preview', 'summary'] as const;

export type ImportStep = (typeof importSteps)[number];

export function stepOf({ type, job, rows, isBackAtColumns }: ImportWork): ImportStep {
  if (!job) return type ? 'upload' : 'type';
  if (job.status === 'ready') return rows && !isBackAtColumns ? 'preview' : 'mapping';
  return ['pending', 'mapping', 'validating'].includes(job.status) ? 'mapping' : 'summary';
}

/** The import that somebody has begun and not ended, whatever became of the page on which they did. */
export function openImport(jobs: readonly ImportJob[]): ImportJob | undefined {
  return jobs.find(({ status }) => ['mapping', 'validating', 'ready', 'running'].includes(status));
}

/** Takes in what the server says of an import. */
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
    // What somebody has matched by hand stays, however often the server is asked.
    choices: isNew || (hasMoved && job.status === 'mapping') ? choicesOf(job) : work.choices,
    isUndoing: work.isUndoing && !hasMoved && !isLeftAlone(work, job),
    problem: hasMoved || work.problem?.passes ? undefined : work.problem,
    isInDoubt: false,
  };
}

/** Whether an undo that was asked for did not reach the server, or has stopped: it is offered again. */
function isLeftAlone({ isInDoubt }: ImportWork, { status, canBeUndone }: ImportJob): boolean {
  return canBeUndone && (isInDoubt === true || status === 'failed');
}

function choicesOf({ mapping, duplicates, updatesQuantities }: ImportJob): ImportChoices {
  return { mapping, duplicates, updatesQuantities };
}

/** How long to wait before the server is asked how far it is; never where only people bring the import further. */
export function pauseBeforeLook({ job, isUndoing, isInDoubt }: ImportWork): number | undefined {
  if (!job) return undefined;
  if (isInDoubt) return 5000;
  return isUndoing || job.status === 'validating' || job.status === 'running' ? 1000 : undefined;
}

/** Has one column at most fill a field. Without a field the column is left out. */
export function mapColumn(mapping: ImportMapping, column: string, field: string): ImportMapping {
  const others = Object.entries(mapping).filter(([name, key]) => name === column || key !== field);
  const changed = Object.fromEntries([...others, [column, field]]);
  if (!field) delete changed[column];
  return changed;
}

/** The fields that no column fills yet, but one has to. */
export function missingFields({ fields }: ImportJob, mapping: ImportMapping): readonly string[] {
  const filled = Object.values(mapping);
  return fields.flatMap(({ key, required }) => (required && !filled.includes(key) ? [key] : []));
}

/** The last day on which an import can be undone. */
export function undoableUntil({ canBeUndone, finishedAt }: ImportJob): number | undefined {
  return canBeUndone && finishedAt !== undefined ? finishedAt + 7 * DAY : undefined;
}

/** The import that has ended last, with what there is to do about it: an undo, rows to mend. */
export function lastImport(jobs: readonly ImportJob[]): ImportJob | undefined {
  return jobs.find(({ status }) => ['completed', 'failed', 'undone'].includes(status));
}

/** Begins the next import. */
export function restart({ job, last }: ImportWork): ImportWork {
  return { last: lastImport(job ? [job] : []) ?? last };
}
