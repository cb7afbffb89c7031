import { type Ref, type StateProvider, state } from '#core/providers/index.ts';
import { sessionControllerProvider } from './session.ts';
import { sessionStoresProvider } from './session-stores.ts';

/** Whether the app is locked; undefined until that has been read. A restart does not unlock it. */
export const appLockProvider: StateProvider<boolean | undefined> = state('appLock', (ref) => {
  const isSignedOut = () => ref.read(sessionControllerProvider).status === 'signedOut';
  void ref
    .read(sessionStoresProvider)
    .isLocked()
    .catch(() => false)
    .then((locked) => ref.set(appLockProvider, (known) => known ?? (locked && !isSignedOut())));
  // Signing out ends the lock, so that the next member finds the app open.
  ref.listen(sessionControllerProvider, () => {
    if (isSignedOut() && ref.read(appLockProvider)) void setLocked(ref, false);
  });
  return undefined;
});

/** Locks or unlocks the app: `setLocked(container, true)`. Locking closes what is on the screen. */
export async function setLocked(ref: Pick<Ref, 'read' | 'set'>, locked: boolean): Promise<void> {
  ref.set(appLockProvider, locked);
  await ref
    .read(sessionStoresProvider)
    .setLocked(locked)
    .catch(() => {});
}
