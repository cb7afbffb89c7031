/*
 * Runs the sync engine with its API client and clock against a test database, while a fetch made
 * up here plays the server. Each test starts with one customer waiting in the outbox and changes
 * `answers` to make the server fail, stall or refuse. Time is faked, so retries and slow answers
 * move on when a test advances the timers. The results are read from the outbox states, from the
 * calls that reached the server, and from what the user was told.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createApiClient } from '#core/api/api-client.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { createSyncApi } from './sync-api.ts';
import { SyncClock } from './sync-clock.ts';
import { SyncEngine } from './sync-engine.ts';
import { readState, writeState } from './sync-state.ts';
import { summarize } from './sync-status.ts';
import { testWriter } from './test-writer.ts';

type Answer = (body: { operations: { op_id: string }[] }) => Response | Promise<Response>;

let shop: ReturnType<typeof testWriter>;
let engine: SyncEngine;
/** The server's answers, by the end of the path. Other calls succeed. */
let answers: Record<string, Answer>;
/**
 * The last part of each requested path, in order. Tries that the client repeats by itself are in
 * here too.
 */
let calls: string[];
/**
 * The member that the token source names whenever it is asked. A test changes it to let somebody
 * else take over the device during a pass.
 */
let present: string;
/** What the user was shown, in order. */
let told: string[];
/** What comes after a pass that succeeds, such as the photos. */
let afterSuccess: (syncAgain: () => void) => Promise<void>;

const json = (body: unknown, status = 200, headers = {}) =>
  new Response(JSON.stringify(body), { status, headers });

/** The server explains each refusal by a code. */
const refusal = (status: number, headers = {}) => json({ code: `refused_${status}` }, status, headers);

const healthy = {
  push: ({ operations }) => json({ results: operations.map(({ op_id }) => ({ op_id, status: 'applied' })) }),
  // The server's time comes from the same faked clock as the device's, so the two don't drift
  // apart here.
  pull: () => json({ next_cursor: 'next', has_more: false, server_time: new Date(Date.now()).toISOString() }),
  reserve: () => refusal(500),
} satisfies Record<string, Answer>;

beforeEach(async () => {
  vi.useFakeTimers();
  shop = testWriter();
  answers = {};
  calls = [];
  present = 'amel';
  told = [];
  afterSuccess = async () => {};
  // The same id as `shopId` gives below. One test changes the stored one in the middle of a pass.
  await writeState(shop.db, 'tenant_id', 'shop');
  await shop.writer.create(customers, { name: 'Amel' });
  const tokens = {
    current: async () => ({ accessToken: 'a', member: present }),
    refresh: async () => false,
    refused() {},
  };
  const client = createApiClient({
    baseUrl: 'https://shop.example',
    tokens,
    language: () => 'fr',
    deviceId: async () => 'device',
    app: async () => undefined,
    fetch: async (address, init) => {
      const call = new URL(String(address)).pathname.split('/').at(-1)!;
      calls.push(call);
      // Looked up at each call, so a test can swap an answer while a pass runs. What a test sets
      // goes before the healthy answer of the same name, and a request without a body is read as
      // an empty object.
      return { ...healthy, ...answers }[call]!(JSON.parse(String(init?.body ?? '{}')));
    },
  });
  engine = new SyncEngine({
    database: shop.db,
    api: createSyncApi(client),
    clock: new SyncClock(Date.now),
    deviceId: async () => 'device',
    appVersion: async () => '1',
    shopId: () => 'shop',
    ownsLocalData: async () => true,
    statusChanged: (status) => told.push(summarize(status, 0, 0).state),
    // Wrapped, so that each pass calls the function that is set at that moment and not the one
    // from the setup.
    afterSuccess: (syncAgain) => afterSuccess(syncAgain),
    // A fixed value, so that the pauses between retries can be told in advance.
    random: () => 0.5,
  });
});

// The engine stops while time is still faked, as its pending retry was set with a faked timer.
afterEach(async () => {
  await engine.stop();
  vi.useRealTimers();
});

async function sync(): Promise<void> {
  // Not awaited yet: the pass may wait for a faked timer, and nothing would advance it. Asking
  // this way also drops a pending retry and sets the count of failures back to 0.
  const synced = engine.requestSync();
  // The engine reads the last success before it shows `running`. Without this step the loop below
  // could see the old phase and end at once.
  await vi.advanceTimersByTimeAsync(0);
  // The client tries some things again by itself.
  while (engine.status.phase === 'running') await vi.advanceTimersByTimeAsync(500);
  await synced;
}

const states = async () =>
  (await shop.db.all(sql`SELECT * FROM ${outboxOps}`, outboxOps)).map(({ state }) => state);

/**
 * The status is 200 and the body begins well, so the failure comes while the body is read, not
 * when the request is made.
 */
const cutOff = () =>
  new Response(
    new ReadableStream({
      start(stream) {
        stream.enqueue(new TextEncoder().encode('{"results":['));
        stream.error(new TypeError('terminated'));
      },
    }),
  );

it.each<[string, () => Response, string]>([
  ['an answer that is cut off', cutOff, 'offline'],
  ['the page of a Wi-Fi', () => new Response('<html>Wi-Fi</html>'), 'offline'],
  ['half an answer', () => json({ next_cursor: 'x' }), 'offline'],
  ['an answer that never ends', () => json({ next_cursor: 'next', has_more: true, results: 1 }), 'offline'],
  ['too many requests', () => refusal(429, { 'retry-after': '30' }), 'error'],
  ['a broken server', () => refusal(500), 'error'],
  ['a missing server', () => refusal(404), 'error'],
  ['an app that is too old', () => refusal(426), 'blocked'],
  ['a session that ended', () => json({ code: 'session_revoked' }, 401), 'blocked'],
])('tells of %s, keeps the work, and gets over it', async (_what, answer, phase) => {
  answers = { push: answer, pull: answer };
  await sync();
  expect(engine.status).toMatchObject({ phase, lastError: expect.anything() });
  expect(await states()).toEqual(['pending']);
  answers = {};
  // A blocked engine returns from a pass before it calls the server, so the last two cases would
  // never recover without this.
  engine.resetBlocked();
  await sync();
  expect(engine.status.phase).toBe('idle');
  expect(await states()).toEqual(['applied']);
});

it('tells of no error when the next member takes over in the middle of a pass', async () => {
  // The request was sent for one member, and its refusal arrives when another is present. The
  // engine takes that as cancelled: it goes back to idle and tries again later.
  answers.push = () => {
    present = 'karim';
    return refusal(503);
  };
  await sync();
  answers = {};
  await sync();
  expect(told).not.toContain('error');
  expect(await states()).toEqual(['applied']);
});

it('shows that it is offline until a pass gets through, also while one tries', async () => {
  answers = { push: cutOff };
  await sync();
  // Emptied, so that what follows comes from the second pass alone. It is shown as offline while
  // it runs as well as after it failed, because the last failure is kept until a pass succeeds.
  told = [];
  await sync();
  expect(new Set(told)).toEqual(new Set(['offline']));
  answers = {};
  await sync();
  expect(told.at(-1)).toBe('synced');
});

it('shows that it is offline while a server that fell silent lets it wait', async () => {
  await sync();
  // The answer takes 30 s, and the engine doubts the server after 10 s. So at 9 s it still says
  // synced, at 11 s offline, and at 31 s the answer has come and clears the failure.
  answers.pull = () => new Promise((resolve) => setTimeout(() => resolve(healthy.pull()), 30_000));
  void engine.onSilence();
  await vi.advanceTimersByTimeAsync(9000);
  expect(told.at(-1)).toBe('synced');
  await vi.advanceTimersByTimeAsync(2000);
  expect(told.at(-1)).toBe('offline');
  await vi.advanceTimersByTimeAsync(20_000);
  expect(told.at(-1)).toBe('synced');
});

it('waits as long as the server asks, and longer each time when it does not', async () => {
  answers = { push: () => refusal(429, { 'retry-after': '30' }) };
  await sync();
  const before = calls.length;
  await vi.advanceTimersByTimeAsync(29_900);
  expect(calls).toHaveLength(before);
  answers = { push: () => refusal(500), pull: () => refusal(500) };
  await vi.advanceTimersByTimeAsync(200);
  expect(calls.slice(before)).toEqual(['push', 'pull']);
  // The retry at about 30 s was the second failure in a row, now without a wait set by the server.
  // The next pause is about 10 s: nothing has come by 39.9 s, and both calls are there by 40.2 s.
  await vi.advanceTimersByTimeAsync(9800);
  expect(calls.slice(before)).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(300);
  expect(calls.slice(before)).toHaveLength(4);
});

it("goes on hearing of the others while the server cannot take this device's changes", async () => {
  answers = { push: () => refusal(500) };
  await sync();
  expect(calls).toContain('pull');
  expect(engine.status.phase).toBe('error');
});

it('finds the change that the server will not even read, and sends the others', async () => {
  for (let index = 0; index < 20; index++) await shop.writer.create(customers, { name: `c${index}` });
  // The fourth of 21 operations, so there are good ones on both sides of it. One refusal covers
  // the whole batch and doesn't tell which operation caused it.
  const [, , , bad] = await shop.db.all(sql`SELECT * FROM ${outboxOps}`, outboxOps);
  const isBad = ({ op_id }: { op_id: string }) => op_id === bad?.opId;
  answers.push = (body) =>
    body.operations.some(isBad) ? json({ code: 'unreadable' }, 422) : healthy.push(body);
  await sync();
  expect(engine.status.phase).toBe('idle');
  const refused = await shop.db.all(sql`SELECT * FROM ${outboxOps} WHERE state <> 'applied'`, outboxOps);
  expect(refused).toMatchObject([{ opId: bad?.opId, state: 'rejected', errorCode: 'unreadable' }]);
  const rows = await shop.db.all(sql`SELECT * FROM ${customers} WHERE _local_rejected = 1`, customers);
  expect(rows.map(({ id }) => id)).toEqual([bad?.entityId]);
});

it('sends a large action in parts to a server that does not take it whole', async () => {
  await shop.writer.transaction(async (tx) => {
    for (let index = 0; index < 250; index++) await tx.create(customers, { name: `c${index}` });
  });
  const sizes: number[] = [];
  answers.push = (body) => {
    sizes.push(body.operations.length);
    return sizes.at(-1)! > 200 ? json({ code: 'sync_batch_too_large' }, 413) : healthy.push(body);
  };
  await sync();
  // The 250 are refused whole, then taken as 200 and 50. The customer from the setup isn't part of
  // that action and went out in an earlier push.
  expect(sizes.slice(-3)).toEqual([250, 200, 50]);
  expect(await countRows(shop.db, sql`${outboxOps} WHERE state <> 'applied'`)).toBe(0);
});

it('writes nothing into the data of a shop that took the device meanwhile', async () => {
  const time = '2026-03-01T10:00:00Z';
  const row = {
    id: 'x',
    tenant_id: 'shop',
    name: 'Theirs',
    created_at: time,
    updated_at: time,
    sync_version: 1,
  };
  await shop.db.run(sql`DELETE FROM ${outboxOps}`);
  answers.pull = () => {
    // The other shop takes over before the answer is returned. The row still names the shop that
    // the engine syncs for, so its own tenant can't be what keeps it out.
    void writeState(shop.db, 'tenant_id', 'other');
    return json({ next_cursor: 'next', has_more: false, changes: { customers: [row] } });
  };
  await sync();
  const found = await shop.db.all(sql`SELECT * FROM ${customers} WHERE id = 'x'`, customers);
  expect(found).toEqual([]);
});

it.each(Array.from({ length: 8 }, (_, steps) => steps))(
  'syncs once more for whoever asks %i steps after a pass',
  async (steps) => {
    await sync();
    calls = [];
    afterSuccess = async (syncAgain) => {
      // Set back first, or the extra pass would ask for another one, and so on without end.
      afterSuccess = async () => {};
      // Each step lets the waiting promise callbacks go on by one turn. That moves the request
      // across the end of the pass, where it either finds the loop still running or has to start a
      // new one.
      for (let step = 0; step < steps; step++) await undefined;
      syncAgain();
    };
    await sync();
    await vi.advanceTimersByTimeAsync(100);
    expect(calls.filter((call) => call === 'pull')).toHaveLength(2);
  },
);

it('syncs for whoever asked while its data were replaced', async () => {
  await engine.between(async () => {
    // `between` marks the engine as running once this function has given way. The request then
    // joins that run and is served after the work, instead of starting a pass in the middle of it.
    await undefined;
    void engine.sync();
  });
  await vi.advanceTimersByTimeAsync(100);
  expect(await states()).toEqual(['applied']);
});

it('writes nothing more of a pass whose data were replaced, and begins another', async () => {
  answers.pull = () => {
    // The next pass is refused, so it can't replace the cursor that is checked below.
    answers.pull = () => refusal(500);
    // The data count as replaced as soon as this is called, so the pass that gets the answer below
    // is already given up.
    void engine.instead(() => writeState(shop.db, 'pull_cursor', 'of the backup'));
    return json({ next_cursor: 'of the first copy', has_more: false });
  };
  await sync();
  await vi.advanceTimersByTimeAsync(100);
  expect(await readState(shop.db, 'pull_cursor')).toBe('of the backup');
  expect(calls.filter((call) => call === 'pull').length).toBeGreaterThan(1);
});
