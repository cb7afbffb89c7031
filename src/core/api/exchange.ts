import { ApiError, errorOfAnswer } from './api-error.ts';
import type { ApiRequest } from './api-request.ts';
import { normaliseBaseUrl } from './url.ts';

export interface FinishedCall {
  readonly method: string;
  readonly address: string;
  readonly milliseconds: number;
  /** Undefined if no answer came, like `headers`. */
  readonly status: number | undefined;
  readonly headers: Headers | undefined;
  readonly error: ApiError | undefined;
}

export interface Connection {
  readonly baseUrl: string;
  /** Called after every request, whatever its result. */
  readonly finished?: (call: FinishedCall) => void;
  readonly fetch?: typeof fetch;
}

/** Enough for a slow connection, and for sending a page of changes. */
const ANSWER_TIMEOUT = 45_000;

/** Sends a request once. Throws an `ApiError` unless the answer is a success. */
export async function exchange(
  { method = 'GET', path, query, body, signal, timeout = ANSWER_TIMEOUT }: ApiRequest,
  headers: Headers,
  { baseUrl, finished, fetch: transport = fetch }: Connection,
): Promise<Response> {
  const address = normaliseBaseUrl(baseUrl) + path + queryText(query);
  const started = performance.now();
  const patience = new AbortController();
  const timer = setTimeout(() => patience.abort(), timeout);
  let answer: Response | undefined;
  let error: ApiError | undefined;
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
    return answer;
  } catch (cause) {
    error = cause instanceof ApiError ? cause : failureOf(patience.signal.aborted, signal?.aborted);
    throw error;
  } finally {
    clearTimeout(timer);
    const milliseconds = Math.round(performance.now() - started);
    finished?.({ method, address, milliseconds, status: answer?.status, headers: answer?.headers, error });
  }
}

async function refusalOf(answer: Response): Promise<ApiError> {
  const [text, { refusalText }] = await Promise.all([answer.text(), import('#core/l10n/refusal-texts.ts')]);
  return errorOfAnswer(answer.status, answer.headers, text, refusalText);
}

function failureOf(tookTooLong: boolean, isCancelled = false): ApiError {
  if (isCancelled) return new ApiError('cancelled', 'request_cancelled');
  return tookTooLong ? new ApiError('timeout', 'timeout') : new ApiError('network', 'network_error');
}

function queryText(query: ApiRequest['query'] = {}): string {
  const pairs = Object.entries(query).flatMap(([name, value]) =>
    [value].flat().flatMap((single) => (single === undefined ? [] : [[name, String(single)]])),
  );
  return pairs.length > 0 ? `?${new URLSearchParams(pairs)}` : '';
}
