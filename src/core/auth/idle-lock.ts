import { type Ref, service } from '#core/providers/index.ts';
import { setting } from '#core/shop/tenant-settings.ts';
import { deviceClockProvider } from '#core/time/clock.ts';
import { appLockProvider, setLocked } from './app-lock.ts';
import type { DeviceUser } from './device-user.ts';
import { deviceUsersProvider, findDeviceUser } from './device-users.ts';
import { currentSessionProvider } from './session.ts';

/** With a longer delay than this, a browser's timer fires at once. */
const LONGEST_DELAY = 2 ** 31 - 1;

/** After how many idle minutes the shop wants its devices locked, 0 for never. */
export const autoLockMinutesSetting = setting('security.auto_lock_minutes', 10);

/**
 * After how many idle minutes the app locks itself, 0 for never. Members can choose a shorter time than the shop, not a longer
 * one.
 */
export function idleMinutes(member: DeviceUser | undefined, shopMinutes: number): number {
  const canUnlock = (member?.pinVerifier && !member.pinDisabled) || member?.biometricEnabled;
  if (!canUnlock) return 0;
  const own = Math.max(0, member.autoLockMinutes ?? 0);
  if (shopMinutes < 1) return own;
  return own > 0 ? Math.min(own, shopMinutes) : shopMinutes;
}

/** Locks the app when nobody touches it for a while. */
export const idleLockProvider = service('idleLock', (ref) => {
  const clock = ref.read(deviceClockProvider);
  const end = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let locksAt = Number.POSITIVE_INFINITY;

  function restart(): void {
    const delay = idleDelay(ref);
    clearTimeout(timer);
    locksAt = delay ? clock() + delay : Number.POSITIVE_INFINITY;
    if (delay) timer = setTimeout(lock, delay);
  }

  function lock(): void {
    if (idleDelay(ref)) void setLocked(ref, true);
  }

  /** Timers stop while the device sleeps, so the first touch afterwards checks the time as well. */
  function touch(): void {
    if (clock() >= locksAt) lock();
    else restart();
  }

  for (const event of ['pointerdown', 'wheel', 'keydown']) {
    globalThis.addEventListener?.(event, touch, { capture: true, passive: true, signal: end.signal });
  }
  for (const changed of [
    currentSessionProvider,
    appLockProvider,
    deviceUsersProvider,
    autoLockMinutesSetting,
  ]) {
    ref.listen<unknown>(changed, restart);
  }
  ref.onDispose(() => {
    end.abort();
    clearTimeout(timer);
  });
  restart();
});

function idleDelay(ref: Pick<Ref, 'read'>): number {
  const session = ref.read(currentSessionProvider);
  if (!session || ref.read(appLockProvider) !== false) return 0;
  const member = findDeviceUser(ref.read(deviceUsersProvider), session.user.id);
  const minutes = idleMinutes(member, ref.read(autoLockMinutesSetting));
  return Math.min(minutes * 60_000, LONGEST_DELAY);
}
