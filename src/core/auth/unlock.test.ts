/*
 * Tests how a PIN unlocks the app, for the signed-in member and for one who takes over. Before
 * each test, amel is signed in behind a locked app, karim is known to the device with a password
 * and PIN, and nadia is known without either. The server is out of reach unless a test replaces
 * it, and time moves only when a test sets the clock, so the waiting times can be compared
 * exactly.
 */
import { beforeEach, expect, it } from 'vitest';
import { ApiError } from '#core/api/api-error.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { Container, override } from '#core/providers/index.ts';
import { deviceClockProvider } from '#core/time/clock.ts';
import { DAY, HOUR } from '#core/time/durations.ts';
import { appLockProvider, setLocked } from './app-lock.ts';
import { type AuthApi, authApiProvider } from './auth-api.ts';
import { signedIn } from './device-user.ts';
import { deviceUserListProvider } from './device-users.ts';
import { signInOfflineByPassword } from './offline-sign-in.ts';
import { currentSessionProvider, sessionControllerProvider } from './session.ts';
import { sessionActionsProvider } from './session-controller.ts';
import { someSession } from './some-session.ts';
import { unlockWithPin } from './unlock.ts';
import { credentialHasherProvider } from './verifier/credential-hasher-provider.ts';

let now: number;
/**
 * The API override looks this variable up at each call, so a test can change the server's answer
 * after the container has been built.
 */
let server: AuthApi['switchUser'];
let container: Container;

const outOfReach = async () => {
  throw new ApiError('network', 'network_error');
};

beforeEach(async () => {
  now = 0;
  server = outOfReach;
  container = new Container([
    override(deviceClockProvider, () => () => now),
    override(credentialHasherProvider, () => ({
      // The verifier is the secret itself, which spares the tests the slow hash and lets the setup
      // below write PINs and passwords as plain verifiers.
      makeVerifier: async (secret: string) => secret,
      check: async (secret: string, verifier: string) => secret === verifier,
    })),
    override(authApiProvider, () => ({ switchUser: (...args: [string, string]) => server(...args) })),
    override(appDatabaseProvider, () => testDatabase()),
  ]);
  const users = container.read(deviceUserListProvider);
  for (const id of ['amel', 'karim']) {
    const pinVerifier = id === 'amel' ? '2580' : '1470';
    const known = { passwordVerifier: `${id}-password`, pinVerifier };
    await users.update(id, signedIn(someSession({ id }), now, known));
  }
  // Without verifiers the device cannot confirm anything that nadia types, so only the server can
  // let her in.
  await users.update('nadia', signedIn(someSession({ id: 'nadia' }), now));
  container.set(sessionControllerProvider, {
    status: 'signedIn',
    session: someSession({ id: 'amel' }),
  });
  await setLocked(container, true);
});

const current = () => container.read(currentSessionProvider);
const type = (pin: string, id = 'amel') => unlockWithPin(container, id, pin);

// Ten wrong PINs count in all: five until a pause of 30 seconds, three more until one of 300
// seconds (30,000 + 300,000 = 330,000), and two more until the PIN is off.
it('slows down whoever tries PINs, until only the password helps', async () => {
  for (const attemptsLeft of [4, 3, 2, 1]) expect(await type('0000')).toEqual({ attemptsLeft });
  expect(await type('0000')).toEqual({ lockedUntil: 30_000 });
  // During a pause even the right PIN is turned away, and the answer keeps the same end time.
  expect(await type('2580')).toEqual({ lockedUntil: 30_000 });
  now = 30_000;
  for (const attemptsLeft of [2, 1]) expect(await type('0000')).toEqual({ attemptsLeft });
  expect(await type('0000')).toEqual({ lockedUntil: 330_000 });
  now = 330_000;
  expect(await type('0000')).toEqual({ attemptsLeft: 1 });
  expect(await type('0000')).toBe('off');
  expect(await type('2580')).toBe('off');
  expect(container.read(appLockProvider)).toBe(true);

  // A proven password starts the count afresh, so the PIN that was off a moment ago is accepted
  // again.
  await signInOfflineByPassword(container, '+amel', 'amel-password');
  expect(await type('2580')).toBe('accepted');
  expect(container.read(appLockProvider)).toBe(false);
});

it.each([HOUR, 7 * DAY])('makes nobody wait for a clock that was ahead by %i ms', async (ahead) => {
  now = ahead;
  // The fifth wrong PIN starts a pause that ends 30 seconds after the wrong clock's time. With the
  // clock back at 0, that end would be an hour or a week away.
  for (let attempt = 1; attempt <= 5; attempt++) await type('0000');
  now = 0;
  expect(await type('2580')).toBe('accepted');
});

it('takes the PIN again of somebody without a password whom the server has let in', async () => {
  const lina = someSession({ id: 'lina', hasPassword: false });
  const actions = container.read(sessionActionsProvider);
  await actions.signIn(lina, { pin: '2846' });
  // Ten minutes between tries outlast both the pause of 30 seconds and that of 300 seconds, so all
  // ten wrong PINs count and turn the PIN off.
  for (let attempt = 1; attempt <= 10; attempt++) {
    await type('0000', 'lina');
    now += 10 * 60_000;
  }
  expect(await type('2846', 'lina')).toBe('off');
  // An offline session without a PIN or password proves nothing about the member.
  await actions.signIn({ ...lina, accessToken: '' });
  expect(await type('2846', 'lina')).toBe('off');
  // This session has an access token, so it comes from the server. It turns the PIN on again
  // though no PIN is passed, and the verifier stored at the first sign-in still fits.
  await actions.signIn(lina);
  expect(await type('2846', 'lina')).toBe('accepted');
});

it('forgets wrong PINs after the right one', async () => {
  await type('0000');
  expect(await type('2580')).toBe('accepted');
  // Four attempts left means that this is the first wrong PIN of a new count. Had the earlier one
  // still counted, three would be left.
  expect(await type('0000')).toEqual({ attemptsLeft: 4 });
});

it('lets another member take over by the server, whose word counts here too from then on', async () => {
  server = async (id) => someSession({ id });
  expect(await type('3690', 'nadia')).toBe('accepted');
  expect(current()?.user.id).toBe('nadia');
  server = outOfReach;
  // Signing in through the server has stored a verifier for 3690, so the device now recognises a
  // wrong PIN itself.
  expect(await type('0000', 'nadia')).toEqual({ attemptsLeft: 4 });

  server = async () => {
    const body = { code: 'pin_locked', errors: {}, meta: { retry_after: 60 }, extras: {} };
    throw new ApiError('rateLimited', 'pin_locked', { body });
  };
  // The server's 60 seconds are added to the device clock, which stands at 0, and make 60,000 ms.
  expect(await type('1470', 'karim')).toEqual({ lockedUntil: 60_000 });
  server = outOfReach;
  // The PIN is right and the server is away, yet the lock holds, because the device has noted it.
  expect(await type('1470', 'karim')).toEqual({ lockedUntil: 60_000 });
});

it('lets a member take over without the server only whom this device knows', async () => {
  await expect(type('3690', 'nadia')).rejects.toThrow('switchNeedsServer');
  expect(await type('1470', 'karim')).toBe('accepted');
  // The empty access token marks a session that was opened without the server.
  expect(current()).toMatchObject({ accessToken: '', user: { id: 'karim' } });

  // The shop has revoked the device.
  await container
    .read(deviceUserListProvider)
    .update('amel', (member) => member && { ...member, device: undefined });
  // The PIN is the right one, but without the device entry a member can no longer be signed in
  // offline. The failed attempts leave karim's session in place, as the last line checks.
  await expect(type('2580')).rejects.toThrow('neverSignedInHere');
  await expect(signInOfflineByPassword(container, '+amel', 'amel-password')).rejects.toThrow('never');
  await expect(signInOfflineByPassword(container, '+karim', 'wrong')).rejects.toThrow('wrongCredentials');
  expect(current()?.user.id).toBe('karim');
});
