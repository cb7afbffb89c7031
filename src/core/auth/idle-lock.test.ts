/*
 * Tests when an idle till locks, and who can open it again. A table checks the minutes that
 * idleMinutes works out from the wishes of the shop and the member. The suite then runs a whole
 * till whose clock and timers can be moved apart, which is how it tells a sleep from time that
 * passes normally. The secure store and the page storage outlive a container, so a restarted till
 * finds what the one before it left there.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { apiBaseUrlProvider } from '#core/api/api-client-provider.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { type PageStorage, pageStorageProvider, secureStoreProvider } from '#core/device/capabilities.ts';
import { deviceIdProvider } from '#core/device/device-id.ts';
import { Container, override } from '#core/providers/index.ts';
import { deviceClockProvider } from '#core/time/clock.ts';
import { DAY, HOUR, MINUTE } from '#core/time/durations.ts';
import { memorySecureStore, type SecureStore } from '#platform/secure-store.ts';
import { appLockProvider, setLocked } from './app-lock.ts';
import type { DeviceUser } from './device-user.ts';
import { idleLockProvider, idleMinutes } from './idle-lock.ts';
import { lockForOthers } from './lock-for-others.ts';
import { currentSessionProvider } from './session.ts';
import { sessionActionsProvider } from './session-controller.ts';
import { someSession } from './some-session.ts';
import { unlockWithPin } from './unlock.ts';
import { credentialHasherProvider } from './verifier/credential-hasher-provider.ts';

const withPin = { pinVerifier: 'made' };

// A 0 stands for no limit, so it never wins over a real one: shop 10 with member 0 gives 10, and
// shop 0 with member 3 gives 3. If both set a limit, the shorter counts. A member with neither a
// working PIN nor biometrics gets 0 whatever the shop says, because nothing could open the lock
// again.
it.each<[string, Partial<DeviceUser>, shop: number, minutes: number]>([
  ['the shop decides', withPin, 10, 10],
  ['a member may want it sooner', { ...withPin, autoLockMinutes: 5 }, 10, 5],
  ['but not later', { ...withPin, autoLockMinutes: 15 }, 10, 10],
  ['nor never', { ...withPin, autoLockMinutes: 0 }, 10, 10],
  ['a member may want it where the shop does not', { ...withPin, autoLockMinutes: 3 }, 0, 3],
  ['nobody wants it', withPin, 0, 0],
  ['nobody is locked out for good', {}, 10, 0],
  ['not by a PIN that was turned off either', { ...withPin, pinDisabled: true }, 10, 0],
  ['a finger unlocks too', { biometricEnabled: true }, 10, 10],
])('%s', (_name, member, shop, minutes) => {
  expect(idleMinutes(member as DeviceUser, shop)).toBe(minutes);
});

describe('a till with the PIN of its member', () => {
  let now: number;
  let store: SecureStore;
  let page: PageStorage;
  let till: Container;

  // The timers and the listener are replaced before open(), since the till starts its idle lock
  // there and would otherwise use the real ones.
  beforeEach(async () => {
    vi.useFakeTimers();
    now = Date.UTC(2027, 0, 4, 18);
    store = memorySecureStore();
    page = new Container([]).read(pageStorageProvider);
    vi.stubGlobal('addEventListener', listen);
    till = open();
    await till.read(sessionActionsProvider).signIn(someSession({ id: 'amel' }), { pin: '2580' });
    await pass(0);
  });

  afterEach(async () => {
    await till.dispose();
    vi.unstubAllGlobals();
    vi.useRealTimers();
  });

  // Shared by all tests here, so a till has to abort its signals when it is disposed of, or it
  // would still hear the touches of the next test.
  const events = new EventTarget();
  /** Node.js itself forgets all signals but the last of an `EventTarget` when it collects garbage. */
  const listen = (name: string, heard: EventListener, { signal }: { signal: AbortSignal }) => {
    events.addEventListener(name, heard);
    signal.addEventListener('abort', () => events.removeEventListener(name, heard));
  };
  const isLocked = () => till.read(appLockProvider);
  // Returns false if the key press was cancelled, which the idle lock does to the press that finds
  // the time run out.
  const touch = () => {
    const event = new Event('keydown', { cancelable: true });
    events.dispatchEvent(event);
    return !event.defaultPrevented;
  };

  function open(): Container {
    const opened = new Container([
      override(apiBaseUrlProvider, () => 'http://127.0.0.1:1'),
      override(deviceClockProvider, () => () => now),
      override(secureStoreProvider, () => store),
      override(pageStorageProvider, () => page),
      override(appDatabaseProvider, () => testDatabase()),
      override(credentialHasherProvider, () => ({
        // The verifier is the secret itself, so a PIN is checked by plain comparison.
        makeVerifier: async (secret: string) => secret,
        check: async (secret: string, verifier: string) => secret === verifier,
      })),
    ]);
    // Read for its effect alone: this starts the watch for idle time.
    opened.read(idleLockProvider);
    return opened;
  }

  /** People use it, or leave it alone. */
  async function pass(duration: number): Promise<void> {
    // The clock jumps to the end first, so a timer that fires on the way already reads the final
    // time.
    now += duration;
    await vi.advanceTimersByTimeAsync(duration);
  }

  /** Its timers stand still. */
  function sleep(duration: number): void {
    now += duration;
  }

  // The old till is gone before the new one reads the shared storage, and the test goes on only
  // once the session is restored.
  async function restart(): Promise<void> {
    await till.dispose();
    till = open();
    await till.read(sessionActionsProvider).restored;
    await vi.advanceTimersByTimeAsync(0);
  }

  it('locks after a sleep, whatever happens by itself before somebody comes back', async () => {
    await pass(9 * MINUTE);
    expect(touch()).toBe(true);
    await pass(9 * MINUTE);
    expect(isLocked()).toBe(false);
    sleep(70 * MINUTE);
    const session = till.read(currentSessionProvider)!;
    // Renewing tokens changes the session with nobody there, so it must not count as use. The
    // touch below still comes 79 minutes after the last one, is swallowed and locks the till.
    await till.read(sessionActionsProvider).replaceTokens(session, { accessToken: 'renewed' });
    expect(touch()).toBe(false);
    expect(isLocked()).toBe(true);
  });

  // A clock set back by 4000 days makes the time since the last touch negative, which has to lock
  // and not pass for a short break. In the last case only two minutes have gone by, so the till
  // stays open.
  it.each([
    ['after a night', 13 * HOUR, true],
    ['after a night in which its clock lost the time', -4000 * DAY, true],
    ['after a new start', MINUTE, false],
  ])('asks for the PIN %s: %i ms later', async (_, off, expected) => {
    touch();
    await pass(MINUTE);
    sleep(off);
    await restart();
    expect(isLocked()).toBe(expected);
  });

  it('has read all that it wants to know by the time it is gone', async () => {
    const { read } = store;
    const slow = vi.spyOn(store, 'read').mockImplementation(async (key) => {
      // Fifty turns make each read finish late. If dispose did not wait for a chain of reads, the
      // next one would start afterwards and raise the count.
      for (let turn = 0; turn < 50; turn++) await undefined;
      return read(key);
    });
    await open().dispose();
    const reads = slow.mock.calls.length;
    await pass(0);
    expect(slow).toHaveBeenCalledTimes(reads);
  });

  // Lina has neither a password nor a PIN, so a lock would shut her out. Thirteen idle hours must
  // leave the till open, and locking it on purpose for others is refused.
  it('locks nobody who could not come back', async () => {
    await till.read(sessionActionsProvider).signIn(someSession({ id: 'lina', hasPassword: false }));
    touch();
    await pass(MINUTE);
    sleep(13 * HOUR);
    expect(touch()).toBe(true);
    await restart();
    expect(isLocked()).toBe(false);
    await expect(lockForOthers(till)).rejects.toThrow('could not come back');
    expect(isLocked()).toBe(false);
  });

  it('lets another member take over on a full disk, and asks who is there after a reload', async () => {
    await till.read(sessionActionsProvider).signIn(someSession({ id: 'karim' }), { pin: '1470' });
    await till.read(deviceIdProvider)();
    store.write = store.delete = async () => {
      throw new Error('disk full');
    };
    await setLocked(till, true);
    expect(await unlockWithPin(till, 'amel', '2580')).toBe('accepted');
    expect(till.read(currentSessionProvider)?.user.id).toBe('amel');
    expect(isLocked()).toBe(false);
    await restart();
    // The takeover by amel never reached the store, which still names karim. The restart therefore
    // brings back his session, and has to lock it because somebody else was using the till.
    expect(isLocked()).toBe(true);
    expect(till.read(currentSessionProvider)?.user.id).toBe('karim');
    // Nor does a reload open the shop once somebody has signed out.
    await expect(till.read(sessionActionsProvider).signOut('none')).rejects.toThrow('disk full');
    await restart();
    expect(isLocked()).toBe(true);
  });

  it('lets in who is right, and nobody else, when the disk is full', async () => {
    store.write = async () => {
      throw new Error('disk full');
    };
    await setLocked(till, true);
    await restart();
    expect(isLocked()).toBe(true);
    // No write succeeds, so the count can only fall from 4 to 3 if the first wrong PIN is
    // remembered in memory.
    expect(await unlockWithPin(till, 'amel', '0000')).toEqual({ attemptsLeft: 4 });
    expect(await unlockWithPin(till, 'amel', '0000')).toEqual({ attemptsLeft: 3 });
    expect(await unlockWithPin(till, 'amel', '2580')).toBe('accepted');
    expect(isLocked()).toBe(false);
  });
});
