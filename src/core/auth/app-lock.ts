import { type Ref, type StateProvider, state } from '#core/providers/index.ts';
import { sessionControllerProvider } from './session.ts';
import { sessionStoresProvider } from './session-stores.ts';

/** Whether the app is locked; nothing until that has been read. It stays locked over a restart. */
export const appLockProvider: StateProvider<boolean | undefined> = state('appLock', (ref) => {
  const isSignedOut = () => ref.read(sessionControllerProvider).status === 'signedOut';
  void ref
    .read(sessionStoresProvider)
    .isLocked()
    .catch(() => false)
    .then((locked) => ref.set(appLockProvider, (known) => known ?? (locked && !isSignedOut())));
  // Whoever signs in next finds the app open.
  ref.listen(sessionControllerProvider, () => {
    if (isSignedOut() && ref.read(appLockProvider)) void setLocked(ref, false);
  });
  return undefined;
});

/** Locks the app or opens it again: `setLocked(container, true)`. What is on the screen closes. */
export async function setLocked(ref: Pick<Ref, 'read' | 'set'>, locked: boolean): Promise<void> {
  ref.set(appLockProvider, locked);
  await ref
    .read(sessionStoresProvider)
    .setLocked(locked)
    .catch(() => {});
}
