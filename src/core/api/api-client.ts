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
  /** JSON, or a form with files. */
  readonly body?: unknown;
  readonly headers?: Readonly<Record<string, string>>;
  /** However often it is sent with the same one, also after a restart, the server does it once. */
  readonly id?: string | undefined;
  /**
   * For what can be done only once, such as using up a code. Whoever asks the same again because no answer came gets that of
   * the first time.
   */
  readonly untilAnswered?: boolean;
  /** For calls that are made before there is a session. */
  readonly skipAuth?: boolean;
  readonly signal?: AbortSignal;
  /** How long the server may take to begin its answer. */
  readonly timeout?: number;
  /** Fails at the first failure, for a caller that can go on without the server and should not keep somebody waiting. */
  readonly once?: boolean;
}

/** The session that a request belongs to. What becomes of it later must not touch another member's. */
export interface TokenSession {
  readonly accessToken: string | undefined;
  /** Tells one member's session from the next one's on the same device. */
  readonly member: string | undefined;
}

export interface TokenSource {
  /** Waits until the stored session has been read. */
  current(): Promise<TokenSession>;
  /** Gets a new token for that session; one call serves all that ask while it runs. Fails when no answer comes. */
  refresh(session: TokenSession): Promise<boolean>;
  /** The server does not take the session any more, or has shut this device out. */
  refused(session: TokenSession, error: ApiError): void;
}

interface ApiClientContext {
  readonly baseUrl: string;
  readonly tokens: TokenSource;
  readonly language: () => string;
  readonly deviceId: () => Promise<string>;
  /** Version and platform, where both are known. */
  readonly app: () => Promise<{ version: string; platform: string } | undefined>;
  /** Hears of every request that was sent, whatever came of it. */
  readonly finished?: (call: FinishedCall) => void;
  readonly fetch?: typeof fetch;
}

export interface FinishedCall {
  readonly method: string;
  readonly address: string;
  readonly milliseconds: number;
  /** Absent when no answer came, as are the headers. */
  readonly status: number | undefined;
  readonly headers: Headers | undefined;
  readonly error: ApiError | undefined;
}

export interface ApiClient {
  /** The answer as it comes. Anything but success throws an `ApiError`. */
  send(request: ApiRequest): Promise<Response>;
  /** The answer's JSON. */
  call(request: ApiRequest): Promise<unknown>;
}

/** Time for a connection and for sending a page of changes. */
const ANSWER_TIMEOUT = 45_000;

/**
 * Talks to the shop's server: says who asks, renews the session when it has expired, and tries again what fails for a
 * passing reason. A write carries a key by which the server knows it again, so it is never done twice.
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
        // What the app has in its sealed database must not lie open in the browser's.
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

  /** The session, for as long as it is the one of the member who asked: nobody sends another's request. */
  async function sessionOf(member: string | undefined): Promise<TokenSession> {
    const session = await tokens.current();
    if (session.member !== member) throw new ApiError('cancelled', 'request_cancelled');
    return session;
  }

  /** Sends with the session's token; once more with a new one when that has expired. */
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
