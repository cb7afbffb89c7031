/*
 * Runs password sign-ins against a stubbed `fetch` whose status, body and delay each test sets
 * through `server`. The clock for timeouts is fake, so long waits pass at once and can be counted
 * in seconds. An outcome of `open` comes from the server, `here` means that the device let the
 * member in by itself, and otherwise it is the error's message.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { Container, override } from '#core/providers/index.ts';
import { claimLocalData } from '#core/sync/local-shop-data.ts';
import { signedIn } from './device-user.ts';
import { deviceUserListProvider } from './device-users.ts';
import { currentSessionProvider } from './session.ts';
import { writeSession } from './session-json.ts';
import { signInWithPassword } from './sign-in-with-password.ts';
import { someSession } from './some-session.ts';
import { credentialHasherProvider } from './verifier/credential-hasher-provider.ts';

const amel = someSession({ id: 'amel' });
let container: Container;
let server: { status: number; body: object; takes: number };

beforeEach(() => {
  // `setImmediate` stays real, because `signIn` uses it to let pending work run between the steps
  // of the fake clock.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  server = { status: 200, body: writeSession(amel), takes: 20_000 };
  vi.stubGlobal('fetch', (_: string, { signal }: RequestInit) => {
    const { status, body, takes } = server;
    return new Promise((answer, fail) => {
      setTimeout(() => answer(new Response(JSON.stringify(body), { status })), takes);
      // The stub has to honour the abort signal itself; otherwise a request that the client gives
      // up on would stay pending until its answer is due.
      signal?.addEventListener('abort', () => fail(signal.reason));
    });
  });
  container = new Container([
    override(appDatabaseProvider, () => testDatabase()),
    override(credentialHasherProvider, () => ({
      // The verifier is the secret itself, so the `'secret'` stored by `remember` matches the
      // default password of `signIn`.
      makeVerifier: async (secret: string) => secret,
      check: async (secret: string, verifier: string) => secret === verifier,
    })),
  ]);
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** The outcome of a sign-in, and how many seconds it took. */
async function signIn(password = 'secret') {
  let outcome: unknown;
  let seconds = 0;
  const end = signInWithPassword(container, '+amel', password).then(
    (answer) => (outcome = answer?.next ?? 'here'),
    (error) => (outcome = error.message),
  );
  // Moves the clock one second per round until there is an outcome, with 200 rounds as the limit.
  // The real pause comes first so that work under way can set its timers before time moves on.
  for (; outcome === undefined && seconds < 200; seconds++) {
    await new Promise((resolve) => setImmediate(resolve));
    await vi.advanceTimersByTimeAsync(1000);
  }
  await end;
  return { outcome, seconds };
}

const remember = () =>
  container.read(deviceUserListProvider).update('amel', signedIn(amel, 0, { passwordVerifier: 'secret' }));

it('waits for a slow server as long as it is needed, but not for a silent one', async () => {
  expect(await signIn()).toMatchObject({ outcome: 'open', seconds: expect.closeTo(20, -1) });
  // That is more than eleven days, so the client gives up first. `closeTo` with precision -1
  // accepts less than 5 either way, here between 40 and 50 seconds.
  server.takes = 1e9;
  expect(await signIn()).toMatchObject({
    outcome: 'SignInError(neverSignedInHere)',
    seconds: expect.closeTo(45, -1),
  });
  // The same 20 seconds that led to `open` above now end in `here`: with a matching member on the
  // device, the wait for the server is shorter.
  server.takes = 20_000;
  await remember();
  expect((await signIn()).outcome).toBe('here');
  expect(container.read(currentSessionProvider)).toMatchObject({ accessToken: '', user: { id: 'amel' } });
  // A password that was changed elsewhere needs the server too.
  expect((await signIn('another')).outcome).toBe('open');
});

it('lets nobody of another shop in by itself: the data of this one would have to go', async () => {
  await remember();
  // The member and password still match, so the shop that holds the local data is what turns the
  // offline sign-in down.
  await claimLocalData(container.read(appDatabaseProvider), 'another shop');
  server.takes = 1e9;
  expect((await signIn()).outcome).toContain('neverSignedInHere');
});

it('forgets a password that the server refuses, though this device took it for right', async () => {
  await remember();
  // The refusal arrives at once and removes the member's stored secrets. The silent server
  // afterwards shows it, as the same password no longer works offline.
  server = { status: 422, body: { code: 'invalid_credentials' }, takes: 0 };
  expect((await signIn()).outcome).toContain('invalid_credentials');
  server.takes = 1e9;
  expect((await signIn()).outcome).toContain('neverSignedInHere');
});
