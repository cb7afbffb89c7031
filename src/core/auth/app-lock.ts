import { type Ref, type StateProvider, state } from '#core/providers/index.ts';
import { deviceClockProvider } from '#core/time/clock.ts';
import { MINUTE } from '#core/time/durations.ts';
import { canUnlock } from './device-user.ts';
import { deviceUserListProvider, findDeviceUser } from './device-users.ts';
import { currentSessionProvider, sessionControllerProvider } from './session.ts';
import { sessionActionsProvider } from './session-controller.ts';
import { type OpenTime, sessionStoresProvider } from './session-stores.ts';

/**
 * Whether the app is locked; undefined until that has been read. A restart does not unlock it, and locks it if nobody has
 * touched it for too long before.
 */
export const appLockProvider: StateProvider<boolean | undefined> = state('appLock', (ref) => {
  const isSignedOut = () => ref.read(sessionControllerProvider).status === 'signedOut';
  const reading = wasLocked(ref)
    .catch(() => false)
    .then((locked) => ref.set(appLockProvider, (known) => known ?? (locked && !isSignedOut())));
  ref.onDispose(() => reading);
  // Signing out ends the lock, so that the next member finds the app open.
  ref.listen(sessionControllerProvider, () => {
    if (isSignedOut() && ref.read(appLockProvider)) void setLocked(ref, false);
  });
  return undefined;
});

async function wasLocked(ref: Pick<Ref, 'read'>): Promise<boolean> {
  const stores = ref.read(sessionStoresProvider);
  if (await stores.isLocked()) return true;
  const openTime = await stores.readOpenTime();
  if (!openTime || !isOver(openTime, ref.read(deviceClockProvider)())) return false;
  const users = await ref.read(deviceUserListProvider).load();
  await ref.read(sessionActionsProvider).restored;
  return canUnlock(findDeviceUser(users, ref.read(currentSessionProvider)?.user.id ?? ''));
}

/** A clock that shows an earlier time than before has lost it, and says nothing of how long nobody was there. */
export function isOver({ since, until }: OpenTime, now: number): boolean {
  return now >= until || now < since - MINUTE;
}

/** Locks or unlocks the app: `setLocked(container, true)`. Locking closes what is on the screen. */
export async function setLocked(ref: Pick<Ref, 'read' | 'set'>, locked: boolean): Promise<void> {
  ref.set(appLockProvider, locked);
  await ref
    .read(sessionStoresProvider)
    .setLocked(locked)
    .catch(() => {});
}
