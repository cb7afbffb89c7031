import { isRefusal } from '#core/api/api-error.ts';
import { unhurried } from '#core/api/api-request.ts';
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
  { userId, pin, password }: TypedHere,
): Promise<boolean> {
  const actions = ref.read(sessionActionsProvider);
  const byPin = pin && (await switchFromLocal(ref, session, { userId, pin, ...unhurried }));
  if (byPin) await actions.signIn(byPin, { pin }, session);
  if (byPin || !password) return Boolean(byPin);
  const answer = await signInAsSameMember(ref.read(authApiProvider), session, password);
  if (answer.next === 'open') await actions.signIn(answer.session, { password }, session);
  return answer.next === 'open';
}

interface Switch {
  readonly userId: string;
  readonly pin: string;
  /** How long each answer may take. */
  readonly timeout: number;
}

/** Switches to a member from a session that the server does not know, by way of the device's last one that it does. */
export async function switchFromLocal(
  ref: Pick<Ref, 'read'>,
  session: AuthSession,
  { userId, pin, timeout }: Switch,
): Promise<AuthSession | undefined> {
  if (!session.opener) return undefined;
  const api = ref.read(authApiProvider);
  const actions = ref.read(sessionActionsProvider);
  const tokens = await api.renew(session.opener, timeout).catch((error: unknown) => {
    // That session has ended as well, for instance because its member has left.
    if (isRefusal(error)) return undefined;
    throw error;
  });
  // Using the new tokens ends the old ones.
  await actions.replaceOpener(session, tokens?.refreshToken);
  return tokens && api.switchUser(userId, pin, { by: { accessToken: tokens.accessToken, timeout } });
}
