/*
 * Derives a verifier from the PIN, saves it in this device's user list and then passes the
 * credentials version on to the session. The verifier comes first, so if making it fails, list and
 * session stay as they were.
 */
import type { Ref } from '#core/providers/index.ts';
import { type ChangedHere, secretChanged, versionAfter } from './device-user.ts';
import { deviceUserListProvider } from './device-users.ts';
import type { AuthSession } from './session.ts';
import { sessionActionsProvider } from './session-controller.ts';
import { credentialHasherProvider } from './verifier/credential-hasher-provider.ts';

/** Stores a PIN that the signed-in member has chosen on this device. */
export async function rememberPin(
  ref: Pick<Ref, 'read'>,
  session: AuthSession,
  pin: string,
  changed: ChangedHere,
): Promise<void> {
  const { id, credentialsVersion } = session.user;
  const pinVerifier = await ref.read(credentialHasherProvider).makeVerifier(pin);
  await ref.read(deviceUserListProvider).update(id, secretChanged({ pinVerifier }, changed));
  const changes = { credentialsVersion: versionAfter(credentialsVersion, changed) };
  // `updateUser` waits its turn and leaves the open session alone if it is no longer the one given
  // here.
  await ref.read(sessionActionsProvider).updateUser(session, changes);
}
