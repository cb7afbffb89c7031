import { type Ref, service } from '#core/providers/index.ts';
import { setting } from '#core/shop/tenant-settings.ts';
import { deviceClockProvider } from '#core/time/clock.ts';
import { MINUTE } from '#core/time/durations.ts';
import { appLockProvider, isOver, setLocked } from './app-lock.ts';
import { canUnlock, type DeviceUser } from './device-user.ts';
import { deviceUsersProvider, findDeviceUser } from './device-users.ts';
import { currentSessionProvider } from './session.ts';
import { type OpenTime, sessionStoresProvider } from './session-stores.ts';

const CHECKED_EACH_MS = 1000;
/** The last touch is stored this much later, together with those in between. */
const NOTED_AFTER_MS = 20_000;

/** After how many idle minutes the shop wants its devices locked, 0 for never. */
export const autoLockMinutesSetting = setting('security.auto_lock_minutes', 10);

/**
 * After how many idle minutes the app locks itself, 0 for never. Members can choose a shorter time than the shop, not a longer
 * one.
 */
export function idleMinutes(member: DeviceUser | undefined, shopMinutes: number): number {
  if (!canUnlock(member)) return 0;
  const own = Math.max(0, member?.autoLockMinutes ?? 0);
  if (shopMinutes < 1) return own;
  return own > 0 ? Math.min(own, shopMinutes) : shopMinutes;
}

/**
 * Locks the app when nobody has touched it for a while. What happens by itself, such as a sync, is no touch, and the time goes
 * on while the device sleeps or is off.
 */
export const idleLockProvider = service('idleLock', (ref) => {
  const clock = ref.read(deviceClockProvider);
  const stores = ref.read(sessionStoresProvider);
  const end = new AbortController();
  let touchedAt = clock();
  let noting: ReturnType<typeof setTimeout> | undefined;

  function openTime(): OpenTime | undefined {
    const delay = idleDelay(ref);
    return delay > 0 ? { since: touchedAt, until: touchedAt + delay } : undefined;
  }

  function lockIfIdle(): boolean {
    const time = openTime();
    const isIdle = time !== undefined && isOver(time, clock());
    if (isIdle) void setLocked(ref, true);
    return isIdle;
  }

  function note(): void {
    clearTimeout(noting);
    noting = undefined;
    if (ref.read(appLockProvider) === false) void stores.writeOpenTime(openTime()).catch(() => {});
  }

  function touch(event?: Event): void {
    if (event && lockIfIdle()) {
      // Whoever wakes the device must not press what its last user left under the finger.
      event.stopImmediatePropagation();
      if (event.type === 'keydown') event.preventDefault();
      return;
    }
    touchedAt = clock();
    noting ??= setTimeout(note, NOTED_AFTER_MS);
  }

  const listen = (name: string, listener: (event: Event) => void) =>
    globalThis.addEventListener?.(name, listener, { capture: true, signal: end.signal });
  for (const name of ['pointerdown', 'wheel', 'keydown']) listen(name, touch);
  listen('visibilitychange', lockIfIdle);
  listen('pagehide', note);
  // A timer for the whole delay would stand still while the device sleeps.
  let timer: ReturnType<typeof setTimeout>;
  const check = () => {
    lockIfIdle();
    timer = setTimeout(check, CHECKED_EACH_MS);
  };
  check();
  // A finger on the reader touches no page.
  ref.listen(appLockProvider, (locked) => {
    if (locked === false) touch();
  });
  ref.onDispose(() => {
    end.abort();
    clearTimeout(timer);
    clearTimeout(noting);
  });
});

function idleDelay(ref: Pick<Ref, 'read'>): number {
  const session = ref.read(currentSessionProvider);
  if (!session || ref.read(appLockProvider) !== false) return 0;
  const member = findDeviceUser(ref.read(deviceUsersProvider), session.user.id);
  return idleMinutes(member, ref.read(autoLockMinutesSetting)) * MINUTE;
}
