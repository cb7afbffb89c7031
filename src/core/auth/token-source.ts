import type { ApiClient } from '#core/api/api-client.ts';
import { ApiError } from '#core/api/api-error.ts';
import { unhurried } from '#core/api/api-request.ts';
import type { TokenSource } from '#core/api/with-session.ts';
import { asObject, InvalidAnswerError, required } from '#core/data/json-fields.ts';
import { textOf, timeOf } from '#core/data/json-values.ts';
import type { Ref } from '#core/providers/index.ts';
import { type AuthSession, currentSessionProvider } from './session.ts';
import { isSameSession, sessionActionsProvider } from './session-controller.ts';

/** Refusals that require a new sign-in. After other failures the server may accept the session again later. */
const finalStatuses = [400, 401, 403];

function newTokens(session: AuthSession, value: unknown) {
  const answer = asObject(value);
  const accessToken = required(answer, 'access_token', 'text');
  // A proxy has kept the last answer.
  if (!accessToken || accessToken === session.accessToken) throw new InvalidAnswerError('no new token');
  return {
    accessToken,
    accessExpiresAt: timeOf(answer.expires_at),
    refreshToken: textOf(answer.refresh_token),
    refreshExpiresAt: timeOf(answer.refresh_expires_at),
  };
}

/** The present session's token for the API client. One call renews it for all requests that wait. */
export function sessionTokens(ref: Pick<Ref, 'read'>, client: () => ApiClient): TokenSource {
  const sessions = new WeakMap<object, AuthSession>();
  let renewing: Promise<boolean> | undefined;
  /** Why renewals were refused. That answer says more about the session's end than the one to an expired token. */
  const ends = new WeakMap<AuthSession, ApiError>();

  async function renew(session: AuthSession): Promise<boolean> {
    if (!session.refreshToken) return false;
    try {
      const body = { refresh_token: session.refreshToken };
      const tokens = await client().call({
        method: 'POST',
        path: '/api/v1/auth/refresh',
        body,
        skipAuth: true,
        ...unhurried,
        read: (answer) => newTokens(session, answer),
      });
      await ref.read(sessionActionsProvider).replaceTokens(session, tokens);
      return true;
    } catch (error) {
      if (!(error instanceof ApiError && finalStatuses.includes(error.status ?? 0))) throw error;
      ends.set(session, error);
      return false;
    }
  }

  return {
    async current() {
      await ref.read(sessionActionsProvider).restored;
      const session = ref.read(currentSessionProvider);
      const token = {
        accessToken: session?.accessToken || undefined,
        member: session && `${session.tenant.id}/${session.user.id}`,
      };
      if (session) sessions.set(token, session);
      return token;
    },
    async refresh(token) {
      const session = sessions.get(token);
      const current = ref.read(currentSessionProvider);
      if (!session || !current || !isSameSession(session, current)) return false;
      // Another request has already renewed the token.
      if (current.accessToken !== session.accessToken) return true;
      renewing ??= renew(current).finally(() => {
        renewing = undefined;
      });
      return renewing;
    },
    refused(token, error) {
      const session = sessions.get(token);
      const reason = (session && ends.get(session)) ?? error;
      void ref
        .read(sessionActionsProvider)
        .refused(session, reason)
        .catch(() => {});
    },
  };
}
