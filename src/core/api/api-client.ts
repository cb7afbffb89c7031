import { InvalidAnswerError } from '#core/data/json-fields.ts';
import { bytesOf } from './answer-parts.ts';
import { ApiError } from './api-error.ts';
import type { ApiRequest } from './api-request.ts';
import { type Connection, exchange } from './exchange.ts';
import { headersOf, type Sender } from './request-headers.ts';
import { retryDelay } from './retry-delay.ts';
import { untilAnswered } from './until-answered.ts';
import { isUnauthenticated, type TokenSource, withSession } from './with-session.ts';

export interface ApiClient {
  /** The answer, of which nothing has been read yet. Throws an `ApiError` unless it is a success. */
  send(request: ApiRequest): Promise<Response>;
  /** The answer's JSON. */
  call(request: ApiRequest): Promise<unknown>;
}

interface ApiClientContext extends Connection, Sender {
  readonly tokens: TokenSource;
}

/**
 * Calls the shop's server: identifies the member and device, renews an expired session, and repeats requests that failed for
 * a passing reason. Each write has an id by which the server recognises repetitions, so nothing is done twice.
 *
 *     const answer = await api.call({ method: 'POST', path: url`/api/v1/refunds`, body: { id, amount } });
 */
export function createApiClient(context: ApiClientContext): ApiClient {
  const { tokens } = context;

  async function send(request: ApiRequest): Promise<Response> {
    const asking = await tokens.current();
    const headers = await headersOf(request, context);
    const sendOnce = () => exchange(request, headers, context);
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
        if (delay === undefined) throw error;
        await new Promise((resolve) => setTimeout(resolve, delay));
      }
    }
  }

  async function call(request: ApiRequest): Promise<unknown> {
    const text = new TextDecoder().decode(await bytesOf(await send(request)));
    return text ? parseAnswer(text) : undefined;
  }
  const callAgain = untilAnswered(call);

  return { send, call: (request) => (request.untilAnswered ? callAgain(request) : call(request)) };
}

function parseAnswer(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw new InvalidAnswerError('expected JSON');
  }
}
