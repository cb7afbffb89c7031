import { isOutOfReach } from '#core/api/api-error.ts';
import type { Ref } from '#core/providers/index.ts';
import { deviceClockProvider } from '#core/time/clock.ts';
import { setLocked } from './app-lock.ts';
import { authApiProvider } from './auth-api.ts';
import { offlinePasswordAccepted, signedIn } from './device-user.ts';
import { deviceUserListProvider, findDeviceUser } from './device-users.ts';
import { signInAsSameMember } from './same-member.ts';
import { type AuthSession, currentSessionProvider, isOffline } from './session.ts';
import { isSameSession, sessionActionsProvider } from './session-controller.ts';
import { SignInError } from './sign-in-error.ts';
import { noteTyped } from './typed-here.ts';
import { credentialHasherProvider } from './verifier/credential-hasher-provider.ts';

type Access = Pick<Ref, 'read' | 'set'>;

/** Unlocks the app with the signed-in member's password. The server is asked only if this device cannot confirm it. */
export async function unlockWithPassword(ref: Access, password: string): Promise<void> {
  const session = ref.read(currentSessionProvider);
  if (!session) return;
  const users = ref.read(deviceUserListProvider);
  const { passwordVerifier } = findDeviceUser(await users.load(), session.user.id) ?? {};
  if (passwordVerifier && (await ref.read(credentialHasherProvider).check(password, passwordVerifier))) {
    if (isOffline(session)) noteTyped(ref, { userId: session.user.id, password });
    await users.noteProof(session.user.id, offlinePasswordAccepted);
  } else {
    // The password is probably mistyped, so the server gets little time if this device has one to compare with.
    const isNeeded = passwordVerifier === undefined;
    await askServer(ref, session, password, isNeeded).catch((error) => {
      throw passwordVerifier && isOutOfReach(error) ? new SignInError('wrongPassword') : error;
    });
  }
  // While the server took its time, somebody else may have signed in.
  const present = ref.read(currentSessionProvider);
  if (present && isSameSession(present, session)) await setLocked(ref, false);
}

async function askServer(
  ref: Access,
  session: AuthSession,
  password: string,
  isNeeded: boolean,
): Promise<void> {
  const answer = await signInAsSameMember(ref.read(authApiProvider), session, password, { isNeeded });
  if (answer.next === 'open') {
    await ref.read(sessionActionsProvider).signIn(answer.session, { password }, session);
    return;
  }
  // The server asks for a second factor only after a correct password. That is enough here, and the session goes on.
  const verifier = await ref.read(credentialHasherProvider).makeVerifier(password);
  const now = ref.read(deviceClockProvider)();
  await ref
    .read(deviceUserListProvider)
    .noteProof(session.user.id, signedIn(session, now, { passwordVerifier: verifier }));
}
