import { ApiError } from './api-error.ts';
import type { ApiRequest } from './api-request.ts';
import { type Connection, exchange } from './exchange.ts';
import { notPage, ownAnswer } from './own-answer.ts';
import { headersOf, type Sender } from './request-headers.ts';
import { retryDelay } from './retry-delay.ts';
import { untilAnswered } from './until-answered.ts';
import { isUnauthenticated, type TokenSource, withSession } from './with-session.ts';

export interface ApiClient {
  /** What the server answers, as the request reads it. Throws an `ApiError` unless the server itself says that it is done. */
  call<Answer>(request: ApiRequest<Answer>): Promise<Answer>;
  /** The answer to a request for a file, of which nothing has been read yet. `fileIn` tells whether it is that file. */
  send(request: Omit<ApiRequest, 'read'>): Promise<Response>;
}

/** After this much silence people hear that the server cannot be reached: ten seconds after they pressed a button, at most. */
export const PATIENCE = 9000;

interface ApiClientContext extends Connection, Sender {
  readonly tokens: TokenSource;
}

/**
 * Calls the shop's server: identifies the member and device, renews an expired session, and repeats requests that failed for
 * a passing reason. Each write has an id by which the server recognises repetitions, so nothing is done twice.
 *
 *     const shop = await api.call({ path: '/api/v1/onboarding', read: readOnboarding });
 */
export function createApiClient(context: ApiClientContext): ApiClient {
  const { tokens } = context;
  let isSilent = false;
  /** Whether the server names requests in its answers. Older ones don't. */
  let namesRequests = false;

  async function ask<Taken>(
    request: Omit<ApiRequest, 'read'>,
    take: (answer: Response, silence: number) => Promise<Taken>,
  ): Promise<Taken> {
    const asking = await tokens.current();
    const headers = await headersOf(request, context);
    let heardAt = performance.now();
    const patience = () => request.timeout ?? PATIENCE - (performance.now() - heardAt);
    const sendOnce = () =>
      exchange({ ...request, timeout: patience() }, headers, { ...context, isSilent }, take).then(
        (taken) => {
          isSilent = false;
          return taken;
        },
        (error: ApiError) => {
          if (error.kind !== 'cancelled') isSilent = error.kind === 'timeout';
          if (error.status !== undefined) heardAt = performance.now();
          throw error;
        },
      );
    const sendWith = (accessToken: string | undefined) => {
      if (accessToken) headers.set('authorization', `Bearer ${accessToken}`);
      else headers.delete('authorization');
      return sendOnce();
    };
    for (let attempt = 0; ; attempt++) {
      try {
        return await (request.skipAuth ? sendOnce() : withSession(tokens, asking.member, sendWith));
      } catch (error) {
        if (request.skipAuth && isUnauthenticated(error) && error.code === 'device_revoked')
          tokens.refused(asking, error);
        const delay = error instanceof ApiError && !request.once ? retryDelay(error, attempt) : undefined;
        if (delay === undefined || delay >= patience()) throw error;
        await new Promise((resolve) => setTimeout(resolve, delay));
      }
    }
  }

  function call<Answer>(request: ApiRequest<Answer>): Promise<Answer> {
    return ask(request, (answer, silence) => {
      const isNamed = answer.headers.has('idempotency-key');
      namesRequests ||= isNamed;
      return ownAnswer(request, answer, { silence, isNamed: isNamed || !namesRequests });
    });
  }
  const callAgain = untilAnswered(call);

  return {
    call: (request) => (request.untilAnswered ? callAgain(request) : call(request)),
    send: (request) => ask(request, async (answer) => notPage(answer)),
  };
}
