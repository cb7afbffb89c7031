import { InvalidAnswerError } from '#core/data/json-fields.ts';
import { newId } from '#core/data/new-id.ts';
import { bytesOf } from './answer-parts.ts';
import { ApiError, errorOfAnswer } from './api-error.ts';
import { retryDelay } from './retry-delay.ts';
import { untilAnswered } from './until-answered.ts';
import { normaliseBaseUrl } from './url.ts';

type Query = Readonly<Record<string, string | number | readonly string[] | undefined>>;

export interface ApiRequest {
  readonly method?: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** Begins with `/api/v1`; the `url` tag encodes what is put into it. */
  readonly path: string;
  readonly query?: Query;
  /** An object to send as JSON, or a form with files. */
  readonly body?: unknown;
  readonly headers?: Readonly<Record<string, string>>;
  /** With the same id, the server does a thing only once, however often it is sent, even after a restart. */
  readonly id?: string | undefined;
  /**
   * For requests that can only succeed once, such as using up a code. If no answer came, the same call again gets the answer
   * of the first request.
   */
  readonly untilAnswered?: boolean;
  /** For requests that need no session. */
  readonly skipAuth?: boolean;
  readonly signal?: AbortSignal;
  /** How long the server may take to start its answer. */
  readonly timeout?: number;
  /** Gives up after the first failure, for callers that can do without the server and should not keep anybody waiting. */
  readonly once?: boolean;
}

/** The session at the moment of a request. Its failure must not affect a member who has signed in since. */
export interface TokenSession {
  readonly accessToken: string | undefined;
  /** Identifies the member, as several take turns on one device. */
  readonly member: string | undefined;
}

export interface TokenSource {
  /** Waits until the stored session has been read. */
  current(): Promise<TokenSession>;
  /** Gets a new token for the session. Calls at the same time share one request. Throws if no answer comes. */
  refresh(session: TokenSession): Promise<boolean>;
  /** Reports that the server no longer accepts the session, or has revoked this device. */
  refused(session: TokenSession, error: ApiError): void;
}

interface ApiClientContext {
  readonly baseUrl: string;
  readonly tokens: TokenSource;
  readonly language: () => string;
  readonly deviceId: () => Promise<string>;
  /** Version and platform, where both are known. */
  readonly app: () => Promise<{ version: string; platform: string } | undefined>;
  /** Called after every request, whatever its result. */
  readonly finished?: (call: FinishedCall) => void;
  readonly fetch?: typeof fetch;
}

export interface FinishedCall {
  readonly method: string;
  readonly address: string;
  readonly milliseconds: number;
  /** Undefined if no answer came, like `headers`. */
  readonly status: number | undefined;
  readonly headers: Headers | undefined;
  readonly error: ApiError | undefined;
}

export interface ApiClient {
  /** The answer, of which nothing has been read yet. Throws an `ApiError` unless it is a success. */
  send(request: ApiRequest): Promise<Response>;
  /** The answer's JSON. */
  call(request: ApiRequest): Promise<unknown>;
}

/** Enough for a slow connection, and for sending a page of changes. */
const ANSWER_TIMEOUT = 45_000;

/**
 * Calls the shop's server: identifies the member and device, renews an expired session, and repeats requests that failed for a
 * passing reason. Each write has an id by which the server recognises repetitions, so nothing is done twice.
 *
 *     const answer = await api.call({ method: 'POST', path: url`/api/v1/refunds`, body: { id, amount } });
 */
export function createApiClient(context: ApiClientContext): ApiClient {
  const { tokens, fetch: transport = (...args: Parameters<typeof fetch>) => fetch(...args) } = context;

  async function headersOf(request: ApiRequest): Promise<Headers> {
    const { method = 'GET', body } = request;
    const headers = new Headers(request.headers);
    const fill = (name: string, value: string) => {
      if (!headers.has(name)) headers.set(name, value);
    };
    fill('accept', 'application/json');
    fill('accept-language', context.language());
    headers.set('x-device-id', await context.deviceId());
    const app = await context.app().catch(() => undefined);
    if (app) {
      headers.set('x-app-version', app.version);
      headers.set('x-app-platform', app.platform);
    }
    if (method !== 'GET') headers.set('idempotency-key', request.id ?? newId());
    if (body !== undefined && !(body instanceof FormData)) headers.set('content-type', 'application/json');
    return headers;
  }

  async function sendOnce(request: ApiRequest, headers: Headers): Promise<Response> {
    const { method = 'GET', body, signal, timeout = ANSWER_TIMEOUT } = request;
    const address = normaliseBaseUrl(context.baseUrl) + request.path + queryOf(request.query);
    const started = performance.now();
    let answer: Response | undefined;
    const tell = (error?: ApiError) =>
      context.finished?.({
        method,
        address,
        milliseconds: Math.round(performance.now() - started),
        status: answer?.status,
        headers: answer?.headers,
        error,
      });
    const patience = new AbortController();
    const timer = setTimeout(() => patience.abort(), timeout);
    try {
      answer = await transport(address, {
        method,
        headers,
        body: body === undefined || body instanceof FormData ? (body as FormData) : JSON.stringify(body),
        signal: signal ? AbortSignal.any([signal, patience.signal]) : patience.signal,
        // The browser must not keep an unencrypted copy of what the app stores encrypted.
        cache: 'no-store',
      });
      if (!answer.ok) throw await refusalOf(answer);
      tell();
      return answer;
    } catch (cause) {
      const error = cause instanceof ApiError ? cause : failureOf(patience.signal.aborted, signal?.aborted);
      tell(error);
      throw error;
    } finally {
      clearTimeout(timer);
    }
  }

  /** The session, if it still belongs to the member who made the request. Otherwise the request is given up. */
  async function sessionOf(member: string | undefined): Promise<TokenSession> {
    const session = await tokens.current();
    if (session.member !== member) throw new ApiError('cancelled', 'request_cancelled');
    return session;
  }

  /** Sends the request with the session's token. If that has expired, it is renewed and the request sent once more. */
  async function sendAuthorized(
    request: ApiRequest,
    headers: Headers,
    member: string | undefined,
  ): Promise<Response> {
    const authorize = ({ accessToken }: TokenSession) => {
      if (accessToken) headers.set('authorization', `Bearer ${accessToken}`);
      else headers.delete('authorization');
    };
    const session = await sessionOf(member);
    authorize(session);
    try {
      return await sendOnce(request, headers);
    } catch (error) {
      if (!isUnauthenticated(error)) throw error;
      const expired = error.code === 'token_expired' || error.code === 'unauthenticated';
      if (!expired || !(await tokens.refresh(session))) {
        tokens.refused(session, error);
        throw error;
      }
    }
    const renewed = await sessionOf(member);
    authorize(renewed);
    try {
      return await sendOnce(request, headers);
    } catch (error) {
      if (isUnauthenticated(error)) tokens.refused(renewed, error);
      throw error;
    }
  }

  async function send(request: ApiRequest): Promise<Response> {
    const asking = await tokens.current();
    const headers = await headersOf(request);
    for (let attempt = 0; ; attempt++) {
      try {
        return await (request.skipAuth
          ? sendOnce(request, headers)
          : sendAuthorized(request, headers, asking.member));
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

async function refusalOf(answer: Response): Promise<ApiError> {
  const [text, { refusalText }] = await Promise.all([answer.text(), import('#core/l10n/refusal-texts.ts')]);
  return errorOfAnswer(answer.status, answer.headers, text, refusalText);
}

function isUnauthenticated(error: unknown): error is ApiError {
  return error instanceof ApiError && error.kind === 'unauthenticated';
}

function failureOf(tookTooLong: boolean, cancelled = false): ApiError {
  if (cancelled) return new ApiError('cancelled', 'request_cancelled');
  return tookTooLong ? new ApiError('timeout', 'timeout') : new ApiError('network', 'network_error');
}

function queryOf(query: Query = {}): string {
  const pairs = Object.entries(query).flatMap(([name, value]) =>
    [value].flat().flatMap((single) => (single === undefined ? [] : [[name, String(single)]])),
  );
  return pairs.length > 0 ? `?${new URLSearchParams(pairs)}` : '';
}
