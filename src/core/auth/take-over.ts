import { ApiError } from '#core/api/api-error.ts';
import type { Ref } from '#core/providers/index.ts';
import { setLocked } from './app-lock.ts';
import { authApiProvider } from './auth-api.ts';
import type { LoginResponse } from './login-response.ts';
import { asSameMember } from './same-member.ts';
import { currentSessionProvider, type SessionUser } from './session.ts';
import { sessionActionsProvider } from './session-controller.ts';
import { SignInError } from './sign-in-error.ts';
import { signInWithPassword } from './sign-in-with-password.ts';

/**
 * Lets another member take over a locked device with their password. `askSecondFactor` returns the server's next answer, or
 * undefined if they gave up.
 */
export async function takeOver(
  ref: Pick<Ref, 'read' | 'set'>,
  user: SessionUser,
  password: string,
  askSecondFactor: (challengeToken: string) => Promise<LoginResponse | undefined>,
): Promise<void> {
  const former = ref.read(currentSessionProvider);
  if (!former) return;
  const answer = await signInWithPassword(ref, user.phone ?? '', password).catch((error) => {
    throw error instanceof ApiError && error.code === 'invalid_credentials'
      ? new SignInError('wrongPassword')
      : error;
  });
  // Without an answer, this device has let them in by itself.
  if (answer) {
    const api = ref.read(authApiProvider);
    const theirs = { ...former, user };
    let next: LoginResponse | undefined = await asSameMember(api, theirs, answer);
    if (next.next === 'secondFactor') next = await askSecondFactor(next.challengeToken);
    if (next) next = await asSameMember(api, theirs, next);
    if (next?.next !== 'open') return;
    await ref.read(sessionActionsProvider).signIn(next.session, { password }, former);
  }
  await setLocked(ref, false);
}
