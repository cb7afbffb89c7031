/*
 * Puts devices and a test shop's server through changes of member by PIN and by password, with and
 * without a connection. Most tests go through the unlocking and take-over functions and then read
 * the session and the app lock from the device's container. `shop.pass` moves time on,
 * `shop.cutLine` takes the server away until it is called with `false`, and `shop.requests` holds
 * the calls made. A session with an empty access token is one that the device opened by itself.
 * The last two tests call the switch endpoint directly, so that the server's own counting of wrong
 * PINs is what they see.
 */
import { expect, it } from 'vitest';
import { appLockProvider, setLocked } from '#core/auth/app-lock.ts';
import { authApiProvider } from '#core/auth/auth-api.ts';
import { deviceUserListProvider, deviceUsersProvider, findDeviceUser } from '#core/auth/device-users.ts';
import { localSessionWatchProvider } from '#core/auth/local-session-watch.ts';
import { currentSessionProvider, isOffline } from '#core/auth/session.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { signInWithPassword } from '#core/auth/sign-in-with-password.ts';
import { canReachServer } from '#core/auth/sign-out.ts';
import { takeOver } from '#core/auth/take-over.ts';
import { whySignInAgainProvider } from '#core/auth/typed-here.ts';
import { unlockWithPin } from '#core/auth/unlock.ts';
import { unlockWithPassword } from '#core/auth/unlock-with-password.ts';
import { secureStoreProvider } from '#core/device/capabilities.ts';
import type { Container } from '#core/providers/index.ts';
import { sampleStaff } from '../../sample/sample-shops.ts';
import { minute, testShop } from '../../testing/test-shop.ts';
import { totpCode, totpStep } from '../sign-in/totp.ts';

const { owner, technician, cashier, manager } = sampleStaff;

it("lets members take turns on the counter's device, and wherever two have signed in", async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  const bench = shop.newDevice();
  await shop.signIn(counter, 'owner');
  await shop.signIn(bench, 'technician');
  // The cashier has never signed in on this device, so the answer rests on it being shared and on
  // the server knowing the PIN.
  expect(await unlockWithPin(counter, cashier.id, cashier.pin)).toBe('accepted');
  expect(counter.read(currentSessionProvider)?.user).toMatchObject({ id: cashier.id, roles: ['cashier'] });
  // The bench has had only the technician so far, and for anybody but the member present the
  // server wants a shared device.
  await expect(unlockWithPin(bench, cashier.id, cashier.pin)).rejects.toMatchObject({
    code: 'device_not_shared',
  });
  // A second member signing in makes the bench a shared device, after which the same PIN that was
  // just refused is accepted.
  await shop.signIn(bench, 'owner');
  expect(await unlockWithPin(bench, cashier.id, cashier.pin)).toBe('accepted');
});

it.each<[string, (device: Container, secret: string) => Promise<unknown>, string]>([
  ['PIN', (device, pin) => unlockWithPin(device, technician.id, pin), technician.pin],
  ['password', unlockWithPassword, technician.password],
])(
  "lets the member of a device back in by their %s, also one that the device doesn't know",
  async (_way, unlock, secret) => {
    const shop = await testShop();
    await shop.signIn(shop.newDevice(), 'owner');
    const bench = shop.newDevice();
    await shop.signIn(bench, 'technician');
    // Without a verifier the device cannot judge the password itself and has to ask the server. An
    // entry that doesn't exist stays undefined.
    await bench
      .read(deviceUserListProvider)
      .update(technician.id, (known) => known && { ...known, passwordVerifier: undefined });
    await setLocked(bench, true);
    // A wrong secret may reject or just return a result, depending on the way in, so the lock is
    // checked instead of the outcome.
    await unlock(bench, '97531').catch(() => {});
    expect(bench.read(appLockProvider)).toBe(true);
    await unlock(bench, secret);
    expect(bench.read(appLockProvider)).toBe(false);
    // From now on, the device knows the PIN and can check it offline.
    await setLocked(bench, true);
    // Forgets the calls made so far, so that the empty list below proves that the second unlocking
    // needed none.
    shop.requests.length = 0;
    await unlock(bench, secret);
    expect(bench.read(appLockProvider)).toBe(false);
    expect(shop.requests).toEqual([]);
  },
);

it('lets another member take over by password, also on a device of one member and without the server', async () => {
  const shop = await testShop();
  const bench = shop.newDevice();
  // The order matters: the technician, who comes last, holds the session, and the cashier is left
  // as a member whom the device knows.
  for (const name of ['cashier', 'technician'] as const) await shop.signIn(bench, name);
  // Passed where no second factor is expected, so that asking for one fails the take-over.
  const refuse = () => Promise.reject(new Error('Nobody asked for a second factor'));
  const { user } = findDeviceUser(bench.read(deviceUsersProvider), cashier.id)!;
  const type = (password: string) => takeOver(bench, user, password, refuse);
  await setLocked(bench, true);
  // The password of the member present must not open the device for the one who was chosen.
  await expect(type(technician.password)).rejects.toMatchObject({ name: 'SignInError' });
  expect(bench.read(appLockProvider)).toBe(true);
  await type(cashier.password);
  expect(bench.read(currentSessionProvider)?.user.id).toBe(cashier.id);
  expect(bench.read(appLockProvider)).toBe(false);

  const { id, phone, password, twoFactorSecret } = manager;
  // The manager has not signed in here, so the entry is the cashier's with another id and phone
  // number. Answering `undefined` gives up at the second factor, and the cashier's session must
  // survive that.
  await takeOver(bench, { ...user, id, phone }, password, async () => undefined);
  expect(bench.read(currentSessionProvider)?.user.id).toBe(cashier.id);
  // The code is worked out from the shop's clock, which the tests move, and not from the real
  // time.
  await takeOver(bench, { ...user, id, phone }, password, (token) =>
    bench
      .read(authApiProvider)
      .completeSecondFactor(token, totpCode(twoFactorSecret, totpStep(shop.context.now()))),
  );
  expect(bench.read(currentSessionProvider)?.user.id).toBe(id);

  await setLocked(bench, true);
  // Without the server, the cashier's password can still be checked because it was typed here
  // before. The manager's session gives way to one without an access token.
  shop.cutLine();
  await type(cashier.password);
  expect(bench.read(currentSessionProvider)).toMatchObject({ user: { id: cashier.id }, accessToken: '' });
});

it.each<[string, (counter: Container) => Promise<unknown>]>([
  ['PIN', (counter) => unlockWithPin(counter, cashier.id, cashier.pin)],
  ['password', (counter) => signInWithPassword(counter, cashier.phone, cashier.password)],
  [
    'password, and by their PIN after a break,',
    async (counter) => {
      await counter.read(sessionActionsProvider).signOut('none');
      await signInWithPassword(counter, cashier.phone, cashier.password);
      await setLocked(counter, true);
      await unlockWithPin(counter, cashier.id, cashier.pin);
    },
  ],
])(
  'signs a member in at the server once it is back who was let in by their %s alone',
  async (_way, enter) => {
    const shop = await testShop();
    const counter = shop.newDevice();
    const present = () => counter.read(currentSessionProvider)!;
    await shop.signIn(counter, 'cashier');
    await counter.read(deviceUserListProvider).load();
    await setLocked(counter, true);
    // Unlocking once while the server answers teaches the device the cashier's PIN, which it needs
    // after the line is cut.
    await unlockWithPin(counter, cashier.id, cashier.pin);
    // The owner takes the device, so that entering below is a real change of member and not a
    // return to the cashier's own session.
    await shop.signIn(counter, 'owner');
    // Read for its effect alone: the watch has to be running before the cashier enters without the
    // server.
    counter.read(localSessionWatchProvider);
    shop.cutLine();
    await enter(counter);
    expect(present()).toMatchObject({ accessToken: '', user: { id: cashier.id } });
    // An hour outlasts an access token, so the device cannot get by with one from before the cut.
    shop.pass(60 * minute);
    shop.cutLine(false);
    expect(await canReachServer(counter)).toBe(true);
    // Signing in at the server happens in the background once it is reachable, hence the polling.
    await expect.poll(() => isOffline(present())).toBe(false);
    expect(present().user.id).toBe(cashier.id);
    // The cashier isn't asked to type anything again: what they entered offline was enough for the
    // server.
    expect(counter.read(whySignInAgainProvider)).toBeUndefined();
  },
);

it('lets members take turns on a full disk, for as long as that lasts', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  // Both members get in once while the disk still works, before the writes start to fail.
  for (const { id, pin } of [cashier, technician]) await unlockWithPin(counter, id, pin);
  const store = counter.read(secureStoreProvider);
  // Replaces the methods on the container's own store, so from here on nothing can be saved or
  // removed there.
  store.write = store.delete = async () => {
    throw new Error('disk full');
  };
  // The cashier comes twice, so one turn goes back to a member whose last session could not be
  // saved either. Two hours between turns outlast each access token.
  for (const { id, pin } of [cashier, technician, cashier]) {
    shop.pass(120 * minute);
    expect(await unlockWithPin(counter, id, pin)).toBe('accepted');
    expect(counter.read(currentSessionProvider)?.user.id).toBe(id);
  }
});

it('asks the server first at the next change of member, and lets them in without it as well', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  // Both PINs are accepted with the server there, so that the device can check them once the line
  // is cut.
  for (const { id, pin } of [cashier, technician]) await unlockWithPin(counter, id, pin);
  shop.cutLine();
  for (const { id, pin } of [cashier, technician]) {
    expect(await unlockWithPin(counter, id, pin)).toBe('accepted');
    expect(isOffline(counter.read(currentSessionProvider))).toBe(true);
  }
  shop.cutLine(false);
  // A wrong PIN comes back as a result with the attempts left, not as a rejection, and must not
  // spoil the correct one that follows.
  expect(await unlockWithPin(counter, cashier.id, '0000')).toHaveProperty('attemptsLeft');
  expect(await unlockWithPin(counter, cashier.id, cashier.pin)).toBe('accepted');
  // The device was in an offline session until now. Being online again shows that this change went
  // through the server.
  expect(isOffline(counter.read(currentSessionProvider))).toBe(false);
});

it('pauses after wrong PINs, then wants the password', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  const api = counter.read(authApiProvider);
  // Reduces each answer to one value: the attempts left, else the seconds to wait, else the error
  // code.
  const type = (pin: string) =>
    api.switchUser(technician.id, pin).then(
      () => 'in',
      ({ body }) => body.meta.attempts_left ?? body.meta.retry_after ?? body.code,
    );
  const outcomes = [];
  // Five wrong PINs bring a pause of 30 seconds. The try after 29 seconds is told to wait 1 more
  // and isn't counted, since the next one still leaves 2. Three more wrong ones bring 300 seconds,
  // and another two lock the PIN, which makes ten counted guesses.
  for (const pause of [0, 0, 0, 0, 0, 29_000, 1000, 0, 0, 5 * minute, 0, 0]) {
    shop.pass(pause);
    outcomes.push(await type(owner.pin));
  }
  expect(outcomes).toEqual([4, 3, 2, 1, 30, 1, 2, 1, 300, 1, 'pin_locked', 'pin_locked']);
  // Once locked, even the correct PIN is refused.
  expect(await type(technician.pin)).toBe('pin_locked');
  // Signing in on another device lifts the lock here too, because the guesses are counted for the
  // member and not for the device.
  await shop.signIn(shop.newDevice(), 'technician');
  expect(await type(technician.pin)).toBe('in');
});

it('counts guesses that come all at once', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  const guesses = Array.from({ length: 20 }, (_, index) => String(1460 + index));
  const api = counter.read(authApiProvider);
  const codes = await Promise.all(
    guesses.map((pin) =>
      api.switchUser(technician.id, pin).then(
        () => 'in',
        ({ code }) => code,
      ),
    ),
  );
  // As with guesses made in turn, four are told that they are wrong and the fifth starts the
  // pause. If the calls read the count before others had raised it, more would get through.
  expect(codes.filter((code) => code === 'pin_invalid')).toHaveLength(4);
  expect(codes).not.toContain('in');
});
