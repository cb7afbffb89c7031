/*
 * Runs the client against a scripted transport and a fake clock, and checks what is sent, how
 * often, and how failures come out. Each test queues `replies`; the transport takes them from the
 * front, records every request in `sent`, and answers with a success once the queue is empty. The
 * token source reads the shared `session`, so a test can renew or swap it in the middle of a call.
 * Timeouts and pauses between tries end only when a test moves the clock.
 */
import { beforeEach, describe, expect, it, type Mock, vi } from 'vitest';
import { errorTexts } from '#core/l10n/error-texts.ts';
import { refusalText } from '#core/l10n/refusal-texts.ts';
import { createApiClient } from './api-client.ts';
import type { ApiError } from './api-error.ts';
import { unhurried } from './api-request.ts';
import type { TokenSession, TokenSource } from './with-session.ts';

/**
 * An `Error` makes the transport fail, and 'silence' leaves the request open until its signal
 * aborts.
 */
type Reply = { status?: number; body?: unknown; headers?: Record<string, string> } | Error | 'silence';

let replies: Reply[];
let sent: { url: string; headers: Headers }[];
let session: TokenSession;
let tokens: { [K in keyof TokenSource]: Mock<TokenSource[K]> };

beforeEach(() => {
  vi.useFakeTimers();
  replies = [];
  sent = [];
  session = { accessToken: 'old', member: 'amel' };
  tokens = {
    current: vi.fn(async () => session),
    refresh: vi.fn(async () => {
      session = { ...session, accessToken: 'new' };
      return true;
    }),
    refused: vi.fn(),
  };
  // Vitest runs a function returned from here after each test.
  return () => vi.useRealTimers();
});

function client() {
  return createApiClient({
    baseUrl: 'https://shop.example/api/v1/',
    tokens,
    language: () => 'ar',
    deviceId: async () => 'device',
    app: async () => ({ version: '1.0+1', platform: 'windows' }),
    fetch: async (url, init) => {
      // Copies the headers, because the client sets the renewed token on the same object before it
      // repeats a request. Without the copy, earlier entries would show the later token.
      sent.push({ url: String(url), headers: new Headers(init?.headers) });
      const reply = replies.shift() ?? { body: { done: true } };
      if (reply instanceof Error) throw reply;
      if (reply === 'silence')
        return new Promise((_, fail) => init?.signal?.addEventListener('abort', () => fail(new Error())));
      // The default body carries a code, since a refusal without one counts as not coming from the
      // server and would turn into a network error.
      const { status = 200, body = { code: `refused_${status}` } } = reply;
      return new Response(typeof body === 'string' ? body : JSON.stringify(body), {
        status,
        headers: reply.headers ?? {},
      });
    },
  });
}

async function outcome(call: Promise<unknown>) {
  // Catches before the clock moves, so that a failure during the advance is not reported as an
  // unhandled rejection. The error becomes the result.
  const settled = call.catch((error: ApiError) => error);
  await vi.advanceTimersByTimeAsync(60_000);
  return settled;
}

it('says who asks, and keeps what the caller said', async () => {
  await client().call({
    path: '/api/v1/parts',
    query: { q: 'é&', limit: 2, none: undefined, types: ['a', 'b'] },
  });
  await client().call({
    method: 'POST',
    path: '/api/v1/parts',
    id: 'k',
    body: {},
    headers: { 'Accept-Language': 'fr' },
  });
  // The `/api/v1` that base address and path share appears once, `none` is left out, and a list
  // repeats its name.
  expect(sent[0]?.url).toBe('https://shop.example/api/v1/parts?q=%C3%A9%26&limit=2&types=a&types=b');
  expect(Object.fromEntries(sent[0]!.headers)).toEqual({
    accept: 'application/json',
    'accept-language': 'ar',
    authorization: 'Bearer old',
    'x-app-platform': 'windows',
    'x-app-version': '1.0+1',
    'x-device-id': 'device',
  });
  expect(sent[1]?.headers.get('idempotency-key')).toBe('k');
  expect(sent[1]?.headers.get('accept-language')).toBe('fr');
});

describe('an expired session', () => {
  const expired = { status: 401, body: { code: 'token_expired' } };

  it('is renewed, and the request sent again', async () => {
    replies = [expired];
    expect(await outcome(client().call({ path: '/a' }))).toEqual({ done: true });
    expect(sent.map(({ headers }) => headers.get('authorization'))).toEqual(['Bearer old', 'Bearer new']);
  });

  it('is renewed again after a device slept until the new token had expired', async () => {
    // The old token and the first renewed one are refused; the third request meets the empty queue
    // and succeeds.
    replies = [expired, expired];
    expect(await outcome(client().call({ path: '/a' }))).toEqual({ done: true });
    expect(tokens.refused).not.toHaveBeenCalled();
  });

  it('is given up when new tokens are refused, too', async () => {
    replies = [expired, expired, expired];
    expect(await outcome(client().call({ path: '/a' }))).toMatchObject({ kind: 'unauthenticated' });
    expect(tokens.refresh).toHaveBeenCalledTimes(2);
    expect(tokens.refused).toHaveBeenCalledTimes(1);
  });
});

it.each<[string, Reply]>([
  ['an expired session', { status: 401, body: { code: 'token_expired' } }],
  ['a lost connection', new TypeError('fetch failed')],
])("never sends one member's request as another after %s", async (_case, reply) => {
  replies = [reply];
  const karim = { accessToken: 'other', member: 'karim' };
  tokens.refresh.mockImplementation(async () => {
    session = karim;
    return true;
  });
  const call = client().call({ method: 'PATCH', path: '/me', body: { name: 'Amel' } });
  const settled = call.catch((error: ApiError) => error);
  // Lets the first request go out as Amel and fail. After the lost connection, the member then
  // changes during the pause before the next try.
  await vi.advanceTimersByTimeAsync(0);
  session = karim;
  expect(await outcome(settled)).toMatchObject({ kind: 'cancelled' });
  expect(sent).toHaveLength(1);
});

it('first finds out whether a silent server is back, by a question that browsers can give up', async () => {
  // All four calls share one client, because it remembers between calls that the server was
  // silent.
  const api = client();
  const ask = () => outcome(api.call({ path: '/api/v1/parts' }));
  // The first call times out on the parts, the second on the question. The third gets both
  // answered, which clears the silence, so the fourth asks for the parts directly.
  replies = ['silence', 'silence', {}, {}];
  for (let time = 0; time < 4; time++) await ask();
  const [question, parts] = ['https://shop.example/', 'https://shop.example/api/v1/parts'];
  expect(sent.map(({ url }) => url)).toEqual([parts, question, question, parts, parts]);
});

it('leaves a revoked device and a wrong password alone', async () => {
  replies = [
    { status: 401, body: { code: 'device_revoked' } },
    { status: 401, body: { code: 'invalid_credentials' } },
  ];
  await outcome(client().call({ path: '/a' }));
  expect(tokens.refused).toHaveBeenCalledTimes(1);
  await outcome(client().call({ method: 'POST', path: '/login', skipAuth: true }));
  expect(tokens.refresh).not.toHaveBeenCalled();
  expect(tokens.refused).toHaveBeenCalledTimes(1);
});

it.each<[string, Reply, number]>([
  ['no connection', new TypeError('fetch failed'), 3],
  ['an overloaded server', { status: 503 }, 3],
  ['one that asks for two seconds', { status: 503, headers: { 'retry-after': '2' } }, 3],
  ['one that asks for half a minute', { status: 503, headers: { 'retry-after': '30' } }, 1],
  [
    'a write still under way',
    { status: 409, body: { code: 'idempotency_in_progress', meta: { retry_after: 4 } } },
    3,
  ],
  ['a conflict', { status: 409, body: { code: 'version_conflict' } }, 1],
  ['too many requests', { status: 429 }, 1],
  ['a broken server', { status: 500 }, 1],
])('%s: sent as often as that helps', async (_case, reply, times) => {
  // Four replies, so that a fourth try would fail as well and show up in the count.
  replies = [reply, reply, reply, reply];
  await outcome(client().call({ method: 'POST', path: '/a' }));
  expect(sent).toHaveLength(times);
  // Repeats of a write must keep its key, or the server would take them for new writes.
  expect(new Set(sent.map(({ headers }) => headers.get('idempotency-key'))).size).toBe(1);
});

// By default one silent try uses up the whole 9 seconds. With its own timeout, each of three tries
// gets 45 seconds, and the pauses between them add 4.
it.each([
  [{}, 9000],
  [unhurried, 3 * 45_000 + 4000],
])('gives up a silent server sooner when somebody waits: %o', async (how, expected) => {
  replies = ['silence', 'silence', 'silence'];
  const begun = Date.now();
  const waited = client()
    .call({ path: '/a', ...how })
    .catch(() => Date.now() - begun);
  // The longer case takes 139 seconds, more than the 60 that `outcome` allows.
  await vi.advanceTimersByTimeAsync(200_000);
  expect(await waited).toBe(expected);
});

it.each<[Reply, object]>([
  [
    { status: 422, body: { code: 'x', errors: { name: 'Vide', pin: [{ message: 'Court', code: 'min' }] } } },
    { kind: 'validation', text: errorTexts['errors.client.validation_failed'] },
  ],
  [
    { status: 422, body: { code: 'invalid_phone' } },
    { kind: 'client', text: refusalText('invalid_phone') },
  ],
  [{ status: 426 }, { kind: 'updateRequired', code: 'refused_426' }],
  [
    { status: 429, headers: { 'retry-after': '30' } },
    { kind: 'rateLimited', retryAfter: 30_000 },
  ],
  [
    { status: 503, headers: { 'retry-after': '99' } },
    { kind: 'server', status: 503 },
  ],
])('tells what the server refused: %#', async (reply, expected) => {
  // A second try would meet the empty queue and succeed, so each case must fail at the first. The
  // 503 does, as 99 seconds is longer than the call may wait.
  replies = [reply];
  expect(await outcome(client().call({ path: '/a' }))).toMatchObject(expected);
});
