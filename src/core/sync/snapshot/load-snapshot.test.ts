/*
 * Runs loadSnapshot against a scripted server, a test database and a memory file store, and checks
 * which rows, states and files are left. `load` hands out the listed server answers, serves the
 * file, and notes the calls in `asked` and the progress in `shown`. Both, like `shop` and `files`,
 * live for one test, so a second `load` in the same test meets what the first one left behind. The
 * cases go from a plain copy through broken downloads, damaged files and lost copies to rows that
 * were changed or deleted around the time of the copy.
 */
import { gzipSync } from 'node:zlib';
import { beforeEach, expect, it, vi } from 'vitest';
import { ApiError } from '#core/api/api-error.ts';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { memoryFileStore } from '#platform/file-store.ts';
import type { SyncApi } from '../sync-api.ts';
import { SyncClock } from '../sync-clock.ts';
import type { SnapshotInfo } from '../sync-messages.ts';
import { readState, writeState } from '../sync-state.ts';
import { testWriter } from '../test-writer.ts';
import { loadSnapshot } from './load-snapshot.ts';
import type { SnapshotProgress } from './snapshot-progress.ts';

const time = '2026-03-01T10:00:00Z';
/**
 * One line of the file before packing: `t` names the table and `r` holds the row, as rowsIn reads
 * them.
 */
const customer = (id: string) => ({
  t: 'customers',
  r: { id, tenant_id: 'shop', name: id, created_at: time, updated_at: time, sync_version: 1 },
});
/**
 * Each row ends with a line break and `join` adds another, so two rows have an empty line between
 * them, which packedLines must skip.
 */
const copy = (...rows: object[]) => gzipSync(rows.map((row) => `${JSON.stringify(row)}\n`).join('\n'));
/**
 * The app has no table `robots`. rowsIn passes over such a line before it looks at the row, so `r:
 * 1` does not count as damage.
 */
const file = copy(customer('amel'), { t: 'robots', r: 1 }, customer('karim'));
const fileName = 'snapshots/sync-snapshot-s1.ndjson.gz';
const ready: SnapshotInfo = {
  snapshotId: 's1',
  status: 'ready',
  cursor: 'next',
  rowCounts: {},
  sizeBytes: file.length,
};

let shop: ReturnType<typeof testWriter>;
let files: ReturnType<typeof memoryFileStore>;
let shown: (SnapshotProgress | undefined)[];
let asked: string[];

beforeEach(() => {
  shop = testWriter();
  files = memoryFileStore();
  shown = [];
  asked = [];
});

/** Loads a snapshot from a server that goes through these states, and then sends the file up to `end`. */
function load(states: (Partial<SnapshotInfo> | ApiError)[], served: Uint8Array = file, end = served.length) {
  const next = async (call: string): Promise<SnapshotInfo> => {
    asked.push(call);
    // The last state stays in the list and answers all further calls, so `[{}]` means ready from
    // the start, and a single `pending` means pending for good.
    const state = states.length > 1 ? states.shift()! : states[0]!;
    if (state instanceof ApiError) throw state;
    return { ...ready, sizeBytes: served.length, ...state };
  };
  const api: Partial<SyncApi> = {
    createSnapshot: () => next('create'),
    getSnapshot: (id) => next(`get ${id}`),
    async pull() {
      asked.push('rights');
      return { nextCursor: 'next', hasMore: false, changes: {}, tombstones: {}, evictions: {} } as never;
    },
    // With `from` = 0 and `end` = 100 the body closes normally after 100 bytes while `sizeBytes`
    // still gives the full length, as if the connection had been lost. Status 206 makes the
    // download append instead of starting over.
    async downloadSnapshot(_id, from) {
      asked.push(`download ${from}`);
      return new Response(served.slice(from, end), { status: from > 0 ? 206 : 200 });
    },
  };
  // Made within the call, so that it takes the faked `Date.now` once a test has switched to fake
  // timers.
  const clock = new SyncClock(Date.now);
  const show = (progress: SnapshotProgress | undefined) => shown.push(progress);
  return loadSnapshot({ database: shop.db, api: api as SyncApi, clock, files, show });
}

const names = async () =>
  (await shop.db.all(sql`SELECT * FROM ${customers} ORDER BY id`, customers)).map(({ id }) => id);

it('copies the shop, and has the pull go on after it', async () => {
  expect(await load([{}])).toBe(true);
  expect(await names()).toEqual(['amel', 'karim']);
  expect(await readState(shop.db, 'pull_cursor')).toBe('next');
  expect(await files.list('snapshots')).toEqual([]);
  // 'downloading' comes twice: once with what is already on the device, here 0 bytes, and once
  // after the single part, as the whole file is far smaller than PART.
  expect(shown.map((progress) => progress?.phase)).toEqual([
    'preparing',
    'downloading',
    'downloading',
    'importing',
    'done',
  ]);
});

it('goes on where an interrupted download stopped', async () => {
  await files.write('snapshots/sync-snapshot-old.ndjson.gz', file);
  // A network error is no damage, so the 100 bytes and the `snapshot_id` stay for the next try.
  // The file of the old copy is gone by then.
  await expect(load([{}], file, 100)).rejects.toMatchObject({ kind: 'network' });
  expect((await files.list('snapshots')).map(({ name, size }) => [name, size])).toEqual([[fileName, 100]]);
  expect(await load([{}])).toBe(true);
  expect(asked).toEqual(['create', 'download 0', 'get s1', 'download 100']);
  expect(await names()).toEqual(['amel', 'karim']);
});

it.each([
  ['cut short', file.subarray(0, -10)],
  ['not packed', new TextEncoder().encode('rows')],
  ['without a row', copy(customer('amel'), { t: 'customers' })],
  ['no JSON', gzipSync('rows')],
])('does without a copy that is damaged: %s', async (_how, served) => {
  // The size follows the served bytes, so the download counts as complete in all four cases and
  // the damage shows up during the import.
  expect(await load([{}], served)).toBe(false);
  expect(await files.list('snapshots')).toEqual([]);
  expect(await readState(shop.db, 'snapshot_id')).toBeUndefined();
  expect(shown.at(-1)).toBeUndefined();
});

const unknown = new ApiError('notFound', 'not_found', { status: 404 });

// Each copy follows the member's rights of its time, so the device has to know them.
it.each([
  ['gone, once', [unknown, {}], true, ['get old', 'rights', 'create', 'download 0']],
  ['gone, and so is the next', [unknown, unknown], false, ['get old', 'rights', 'create']],
  [
    'expired, and the next one fails',
    [{ status: 'expired' }, { status: 'failed' }],
    false,
    ['get old', 'rights', 'create'],
  ],
])('asks for another copy when the one it knows is %s', async (_case, states, loaded, calls) => {
  // With an id stored, the first call is `get old` and not `create`. After a lost copy the rights
  // are fetched and one more copy is asked for; a second loss ends the attempt.
  await writeState(shop.db, 'snapshot_id', 'old');
  expect(await load(states)).toBe(loaded);
  expect(asked).toEqual(calls);
});

it('gives up on a server that is not ready within three minutes', async () => {
  vi.useFakeTimers();
  const loaded = load([{ status: 'pending' }]);
  await vi.advanceTimersByTimeAsync(190_000);
  vi.useRealTimers();
  expect(await loaded).toBe(false);
  // Calls go out at 0, 2, 4 and so on up to 182 seconds. At 180 the deadline is reached but not
  // passed, so one more follows: 182 / 2 + 1 = 92.
  expect(asked).toHaveLength(92);
  expect(await readState(shop.db, 'snapshot_id')).toBeUndefined();
});

it('removes what this device had sent and somebody deleted, and nothing that came later', async () => {
  for (const [id, syncVersion] of [
    ['deleted', 7],
    ['later', 9],
  ] as const) {
    await shop.writer.transaction((tx) => tx.asServerData().create(customers, { name: id }, { id }));
    // The copy stands at version 8. Version 7 is within it, so a row that the file lacks must have
    // been deleted; version 9 came after it, and its absence from the file says nothing.
    await shop.db.run(sql`UPDATE ${customers} SET sync_version = ${syncVersion} WHERE id = ${id}`);
  }
  expect(await load([{ cursor: btoa('v1:8') }])).toBe(true);
  expect(await names()).toEqual(['amel', 'karim', 'later']);
});

it('undoes nothing that the server has taken from this device since the copy was made', async () => {
  await shop.writer.transaction((tx) =>
    tx.asServerData().create(customers, { name: 'amel' }, { id: 'amel' }),
  );
  await shop.writer.update(customers, 'amel', { name: 'Amel' });
  // The change now counts as taken at version 9, after the copy's version 8, so withoutOlder must
  // leave the file's older `amel` out.
  await shop.db.run(sql`UPDATE ${outboxOps} SET state = 'applied', server_version = 9`);
  expect(await load([{ cursor: btoa('v1:8') }])).toBe(true);
  const [amel] = await shop.db.all(sql`SELECT * FROM ${customers} ORDER BY id`, customers);
  expect(amel?.name).toBe('Amel');
});

it('takes back what it had of a copy that is gone, but no work of this device', async () => {
  const own = await shop.writer.create(customers, { name: 'Yasmine' });
  // packedLines hands over 2000 lines at a time, so the good rows make a full batch that is stored
  // before the broken line fails the second one. `snapshot_begun` is set by then, and
  // forgetSnapshot deletes the stored rows but not the unsent one.
  const broken = copy(...Array.from({ length: 2000 }, (_, index) => customer(`c${index}`)), {
    t: 'customers',
  });
  expect(await load([{}], broken)).toBe(false);
  expect(await names()).toEqual([own]);
});
