/*
 * Checks a member's PIN and, if it is accepted, lifts the app lock. The signed-in member's PIN is
 * compared on the device when it holds a verifier. Otherwise the session decides the path: an
 * offline one without an opener stays on the device, while others ask the server and fall back to
 * the device if that fails in certain ways. Wrong or locked PINs come back as a result, whereas a
 * member who cannot be checked at all leads to a thrown error.
 */
import { ApiError, isOutOfReach } from '#core/api/api-error.ts';
import { wholeOf } from '#core/data/json-values.ts';
import type { Ref } from '#core/providers/index.ts';
import { deviceClockProvider } from '#core/time/clock.ts';
import { setLocked } from './app-lock.ts';
import { authApiProvider } from './auth-api.ts';
import { serverLock } from './device-user.ts';
import { deviceUserListProvider, findDeviceUser } from './device-users.ts';
import { signInOffline } from './offline-sign-in.ts';
import { switchFromLocal } from './open-at-server.ts';
import { checkPin, type PinResult } from './pin-check.ts';
import { type AuthSession, currentSessionProvider, isOffline } from './session.ts';
import { sessionActionsProvider } from './session-controller.ts';
import { SignInError } from './sign-in-error.ts';
import { noteTyped } from './typed-here.ts';

type Access = Pick<Ref, 'read' | 'set'>;

/** For a server that did not answer the last time. */
const SHORT_WAIT = 4000;

/**
 * Unlocks the app with a member's PIN. Another member than the signed-in one takes over, through the server, or offline if it
 * cannot be reached.
 */
export async function unlockWithPin(ref: Access, userId: string, pin: string): Promise<PinResult> {
  const session = ref.read(currentSessionProvider);
  const member = findDeviceUser(await ref.read(deviceUserListProvider).load(), userId);
  const knowsOwnPin = session?.user.id === userId && member?.pinVerifier !== undefined;
  // A wrong PIN yields a truthy result and ends here, without asking the server. Only an empty
  // result from checkPin, or a member whose PIN the device does not know, leads on to the switch.
  const result =
    (knowsOwnPin && (await checkPin(ref, userId, pin))) ||
    (isOffline(session) && !session?.opener
      ? await switchOffline(ref, userId, pin, session)
      : await switchOnline(ref, userId, pin, session));
  if (result !== 'accepted') return result;
  // The session is read again because a switch may have replaced it since the start.
  if (isOffline(ref.read(currentSessionProvider))) noteTyped(ref, { userId, pin });
  await setLocked(ref, false);
  return result;
}

async function switchOffline(
  ref: Access,
  userId: string,
  pin: string,
  former?: AuthSession,
): Promise<PinResult> {
  const result = await checkPin(ref, userId, pin);
  // No result means that the device has nothing to compare the PIN with. For the session's own
  // member that is a missing PIN, for another one a switch that only the server can grant.
  if (!result) {
    throw new SignInError(former?.user.id === userId ? 'noPinHere' : 'switchNeedsServer');
  }
  if (result === 'accepted') {
    const members = await ref.read(deviceUserListProvider).load();
    await signInOffline(ref, findDeviceUser(members, userId)!, former);
  }
  return result;
}

async function switchOnline(
  ref: Access,
  userId: string,
  pin: string,
  former?: AuthSession,
): Promise<PinResult> {
  const member = findDeviceUser(await ref.read(deviceUserListProvider).load(), userId);
  // Without a verifier on this device, nobody but the server can confirm the PIN.
  const isNeeded = !member?.pinVerifier;
  try {
    const session = isOffline(former)
      ? await switchFromLocal(ref, former!, { userId, pin, timeout: SHORT_WAIT })
      : await ref.read(authApiProvider).switchUser(userId, pin, { isNeeded });
    // This is returned without await, so an error from switchOffline goes straight to the caller
    // and not into the catch below, which could check the PIN a second time.
    if (!session) return switchOffline(ref, userId, pin, former);
    // The PIN goes along so that this device can check it later without the server.
    await ref.read(sessionActionsProvider).signIn(session, { pin }, former);
  } catch (error) {
    if (isOutOfReach(error)) return switchOffline(ref, userId, pin, former);
    if (!(error instanceof ApiError)) {
      // On a full disk, the former member's session can't be renewed to ask the server.
      if (isNeeded) throw error;
      return switchOffline(ref, userId, pin, former);
    }
    const { kind, code, body } = error;
    // With an offline session the device may still decide when the server itself fails. With an
    // online one the error is thrown further down.
    if (kind === 'server' && isOffline(former)) return switchOffline(ref, userId, pin, former);
    if (kind === 'notFound') throw new SignInError('noPinHere');
    // An answer without a usable number counts as no attempts left.
    if (code === 'pin_invalid') return { attemptsLeft: wholeOf(body?.meta.attempts_left) ?? 0 };
    if (code !== 'pin_locked') throw error;
    // A retry_after of 60 at clock time 0 locks the PIN until 60,000. Without a number there is no
    // end time, and the result is 'off'.
    const seconds = wholeOf(body?.meta.retry_after);
    const lockedUntil = seconds === undefined ? undefined : ref.read(deviceClockProvider)() + seconds * 1000;
    // Noted on the device too, so that going offline does not get round the server's lock.
    await ref.read(deviceUserListProvider).noteProof(userId, serverLock(lockedUntil));
    return lockedUntil === undefined ? 'off' : { lockedUntil };
  }
  return 'accepted';
}
