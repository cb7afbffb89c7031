/*
 * Sends a new password to the server first, then brings two local copies in line with it: the
 * member's record in the device list and the signed-in session. Both get their version from
 * versionAfter, so the next sync does not take the change for one made elsewhere. A failed server
 * call reaches the caller and leaves both copies untouched.
 */
import type { Ref } from '#core/providers/index.ts';
import { authApiProvider, type OwnSecret } from './auth-api.ts';
import { type ChangedHere, secretChanged, versionAfter } from './device-user.ts';
import { deviceUserListProvider } from './device-users.ts';
import { currentSessionProvider } from './session.ts';
import { sessionActionsProvider } from './session-controller.ts';
import { credentialHasherProvider } from './verifier/credential-hasher-provider.ts';

/** Changes the signed-in member's password, and updates this device's copy. */
export async function changePassword(
  ref: Pick<Ref, 'read'>,
  password: string,
  secret: OwnSecret,
): Promise<void> {
  // Read before the request, so a takeover by another member during the wait cannot redirect the
  // update.
  const session = ref.read(currentSessionProvider);
  const changed = { version: await ref.read(authApiProvider).changePassword(password, secret) };
  if (!session) return;
  const { id, credentialsVersion } = session.user;
  // The server has accepted it: a failure from here on must not lock the member out.
  await rememberPassword(ref, id, password, changed).catch(() => {});
  // If the server names no version, a known 3 becomes 4.
  const changes = {
    hasPassword: true,
    passwordChangeRequired: false,
    credentialsVersion: versionAfter(credentialsVersion, changed),
  };
  await ref
    .read(sessionActionsProvider)
    .updateUser(session, changes)
    .catch(() => {});
}

async function rememberPassword(
  ref: Pick<Ref, 'read'>,
  member: string,
  password: string,
  changed: ChangedHere,
): Promise<void> {
  const passwordVerifier = await ref.read(credentialHasherProvider).makeVerifier(password);
  await ref.read(deviceUserListProvider).update(member, secretChanged({ passwordVerifier }, changed));
}
