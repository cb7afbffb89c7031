/*
 * Tests the pure functions behind the import page, which take a state and give a new one or a
 * value derived from it. Most cases turn on `takeIn`, which compares the job in an answer with the
 * one in the state: another id means a new import, another status means that it has moved, and
 * otherwise what the user did is kept.
 */
import { expect, it } from 'vitest';
import { ServerNeeded } from '#core/api/server-needed.ts';
import type { ImportJob } from './import-job.ts';
import { readJob } from './import-job.ts';
import {
  type ImportWork,
  mapColumn,
  missingFields,
  openImport,
  pauseBeforeLook,
  restart,
  stepOf,
  takeIn,
  undoableUntil,
} from './import-work.ts';

/**
 * Starts from a job read from a bare id, so it is a pending import of customers. Unless a test
 * gives another id, all jobs share 'a' and count as the same import.
 */
const job = (values: Partial<ImportJob>): ImportJob => ({ ...readJob({ id: 'a' }), ...values });

// Each case gives the state, its step and the pause in milliseconds. Doubt goes before the status:
// `running` is asked about after 1000, but after 5000 once an answer got lost. A `ready` job
// without rows stays at the columns, as there is nothing to preview.
it.each<[ImportWork, string, number | undefined]>([
  [{}, 'type', undefined],
  [{ type: 'parts' }, 'upload', undefined],
  [{ job: job({ status: 'pending' }) }, 'mapping', undefined],
  [{ job: job({ status: 'mapping' }) }, 'mapping', undefined],
  [{ job: job({ status: 'mapping' }), isInDoubt: true }, 'mapping', 5000],
  [{ job: job({ status: 'validating' }) }, 'mapping', 1000],
  [{ job: job({ status: 'ready' }) }, 'mapping', undefined],
  [{ job: job({ status: 'ready' }), rows: [] }, 'preview', undefined],
  [{ job: job({ status: 'ready' }), rows: [], isBackAtColumns: true }, 'mapping', undefined],
  [{ job: job({ status: 'running' }) }, 'summary', 1000],
  [{ job: job({ status: 'running' }), isInDoubt: true }, 'summary', 5000],
  [{ job: job({ status: 'completed' }) }, 'summary', undefined],
  [{ job: job({ status: 'completed' }), isUndoing: true }, 'summary', 1000],
  [{ job: job({ status: 'undone' }) }, 'summary', undefined],
])('stands at the right step and looks again in time: %#', (work, step, pause) => {
  expect(stepOf(work)).toBe(step);
  expect(pauseBeforeLook(work)).toBe(pause);
});

it('goes on with the newest import that is not at its end', () => {
  // The order counts: `running` at place 2 is found before `mapping`, while `pending` and
  // `completed` are passed over.
  const jobs = (['pending', 'completed', 'running', 'mapping'] as const).map((status) => job({ status }));
  expect(openImport(jobs)).toBe(jobs[2]);
  expect(openImport(jobs.slice(0, 2))).toBeUndefined();
});

it('brings the choices of an import that was found again, and keeps those made by hand', () => {
  // From an empty state any job is new, so its choices are taken even though it is past the
  // mapping.
  const found = takeIn({}, { job: job({ status: 'validating', mapping: { Tél: 'phone' } }) });
  expect(found.choices?.mapping).toEqual({ Tél: 'phone' });
  const proposed = job({ status: 'mapping', mapping: { Tél: 'phone' } });
  const byHand = { mapping: { Tél: 'phone_2' }, duplicates: 'update', updatesQuantities: false } as const;
  // The id and status stay the same, so the choices made by hand must survive, as the very same
  // object.
  const changed = { ...takeIn({}, { job: proposed }), choices: byHand, isInDoubt: true };
  expect(takeIn(changed, { job: { ...proposed } }).choices).toBe(byHand);
});

// The columns are the earlier status, whether an answer was lost, the job as now seen, and whether
// the undo still counts as under way. After a lost answer, a job that can still be undone shows
// that the request never arrived, so undo is offered again; one that can't be undone shows that it
// did arrive. A changed status ends the wait in either case.
it.each<[ImportJob['status'], boolean, Partial<ImportJob>, boolean]>([
  ['completed', false, { status: 'completed', canBeUndone: true }, true],
  ['completed', true, { status: 'completed' }, true],
  ['completed', true, { status: 'completed', canBeUndone: true }, false],
  ['completed', false, { status: 'undone' }, false],
  ['completed', false, { status: 'failed', canBeUndone: true }, false],
  ['failed', false, { status: 'failed' }, true],
  ['failed', false, { status: 'failed', canBeUndone: true }, false],
])(
  'has an undo of what was %s, in doubt: %s, and is now %j under way: %s',
  (status, isInDoubt, seen, expected) => {
    const asked = { job: job({ status }), isInDoubt, isUndoing: true };
    expect(takeIn(asked, { job: job(seen) }).isUndoing).toBe(expected);
  },
);

it('shows nothing of another file or other columns than those that would be imported', () => {
  const old = { job: job({ status: 'ready' }), rows: [], isBackAtColumns: true, isInDoubt: true };
  // Rows that come with the same job don't take the user away from the columns.
  expect(stepOf(takeIn(old, { job: old.job, rows: [] }))).toBe('mapping');
  const file = { id: 'key', type: 'parts', file: new File([], 'b.csv'), encoding: undefined } as const;
  // The new id moves the file from `sending` to `upload` and drops the old rows.
  const next = takeIn({ ...old, sending: file }, { job: job({ id: 'b', status: 'mapping' }) });
  expect(next).toMatchObject({ upload: file, rows: undefined, isBackAtColumns: false });
});

it('forgets a lost connection once the server answers, and what it refused once the import has moved', () => {
  const ready = job({ status: 'ready' });
  // `passes` decides here: with the status unchanged, only a problem that can end by itself is
  // cleared by an answer.
  const lost = { job: ready, problem: { error: new ServerNeeded(), passes: true } };
  const refused = { job: ready, problem: { error: new Error(), passes: false } };
  expect(takeIn(lost, { job: ready }).problem).toBeUndefined();
  expect(takeIn(refused, { job: ready }).problem).toBe(refused.problem);
  expect(takeIn(refused, { job: job({ status: 'running' }) }).problem).toBeUndefined();
});

it('has a field filled by one column at most', () => {
  const mapping = { Nom: 'name', Tél: 'phone' };
  // GSM takes `phone` away from Tél, since two columns for one field would leave open which one
  // counts.
  expect(mapColumn(mapping, 'GSM', 'phone')).toEqual({ Nom: 'name', GSM: 'phone' });
  expect(mapColumn(mapping, 'Tél', '')).toEqual({ Nom: 'name' });
  const fields = ['name', 'phone', 'email'].map((key) => ({ key, required: key !== 'email' }));
  // `phone` is required and has no column; `email` has none either but is optional.
  expect(missingFields(job({ fields }), { Nom: 'name' })).toEqual(['phone']);
});

it('can undo an import for a week, and leads back to it from the next one', () => {
  // Months count from 0, so 11 is December: the 24th and seven days give the 31st.
  const finishedAt = Date.UTC(2026, 11, 24);
  const done = job({ status: 'completed', canBeUndone: true, finishedAt });
  expect(undoableUntil(done)).toBe(Date.UTC(2026, 11, 31));
  expect(restart({ job: done })).toEqual({ last: done });
  // A cancelled import leaves nothing to undo or look up, so the earlier one stays as `last`.
  expect(restart({ job: job({ status: 'cancelled' }), last: done })).toEqual({ last: done });
});
