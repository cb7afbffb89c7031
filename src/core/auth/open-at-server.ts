import { isRefusal } from '#core/api/api-error.ts';
import type { Ref } from '#core/providers/index.ts';
import { authApiProvider } from './auth-api.ts';
import { signInAsSameMember } from './same-member.ts';
import type { AuthSession } from './session.ts';
import { sessionActionsProvider } from './session-controller.ts';
import type { TypedHere } from './typed-here.ts';

/** Opens a session at the server for the member whom this device has let in by itself. False if that takes more than they typed. */
export async function openAtServer(
  ref: Pick<Ref, 'read'>,
  session: AuthSession,
  { secret }: TypedHere,
): Promise<boolean> {
  const opened =
    'pin' in secret
      ? await switchFromLocal(ref, session, session.user.id, secret.pin)
      : await byPassword(ref, session, secret.password);
  if (opened) await ref.read(sessionActionsProvider).signIn(opened, secret, session);
  return opened !== undefined;
}

/** Switches to a member from a session that the server does not know, by way of the device's last one that it does. */
export async function switchFromLocal(
  ref: Pick<Ref, 'read'>,
  session: AuthSession,
  userId: string,
  pin: string,
): Promise<AuthSession | undefined> {
  if (!session.opener) return undefined;
  const api = ref.read(authApiProvider);
  const actions = ref.read(sessionActionsProvider);
  const tokens = await api.renew(session.opener).catch((error: unknown) => {
    // That session has ended as well, for instance because its member has left.
    if (isRefusal(error)) return undefined;
    throw error;
  });
  // Using the new tokens ends the old ones.
  await actions.replaceOpener(session, tokens?.refreshToken);
  return tokens && api.switchUser(userId, pin, { accessToken: tokens.accessToken });
}

async function byPassword(
  ref: Pick<Ref, 'read'>,
  session: AuthSession,
  password: string,
): Promise<AuthSession | undefined> {
  const answer = await signInAsSameMember(ref.read(authApiProvider), session, password);
  return answer.next === 'open' ? answer.session : undefined;
}
