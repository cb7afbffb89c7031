/*
 * Makes sure the signed-in member has a way back in before the app locks: a secret this device can
 * check by itself, or else a server that answers. With neither, it throws an error that carries
 * the translated explanation, and the lock is left as it was.
 */
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import type { Ref } from '#core/providers/index.ts';
import { setLocked } from './app-lock.ts';
import { canUnlock } from './device-user.ts';
import { deviceUserListProvider, findDeviceUser } from './device-users.ts';
import { currentSessionProvider } from './session.ts';
import { canReachServer } from './sign-out.ts';

const wouldBeShutOut = text(
  'Sans internet, vous ne pourriez plus revenir : cet appareil ne connaît ni votre code PIN ni votre mot de passe. Réessayez quand la connexion sera rétablie.',
  'Without internet you could not come back: this device knows neither your PIN nor your password. Try again once the connection is back.',
  'دون إنترنت لن تتمكن من العودة: هذا الجهاز لا يعرف رمز PIN الخاص بك ولا كلمة مرورك. أعد المحاولة عند عودة الاتصال.',
);

/**
 * Locks the app so that somebody else can take over. Refuses while the server is out of reach if only that could let its member
 * in again.
 */
export async function lockForOthers(ref: Pick<Ref, 'read' | 'set'>): Promise<void> {
  const userId = ref.read(currentSessionProvider)?.user.id ?? '';
  const member = findDeviceUser(await ref.read(deviceUserListProvider).load(), userId);
  // A stored password verifier is enough even where canUnlock says no, as the password can be
  // checked offline.
  const canComeBack = canUnlock(member) || member?.passwordVerifier !== undefined;
  // The server is asked last, so whoever this device can let in again never waits for the network.
  if (!canComeBack && !(await canReachServer(ref)))
    throw new ExplainedError('The member could not come back', wouldBeShutOut);
  await setLocked(ref, true);
}
