import { ApiError, notFromServer } from './api-error.ts';
import type { ApiRequest } from './api-request.ts';
import { isOld, ownRefusal } from './own-answer.ts';
import { normaliseBaseUrl } from './url.ts';

export interface FinishedCall {
  readonly method: string;
  readonly address: string;
  readonly milliseconds: number;
  /** Undefined if nobody answered, like `headers`. */
  readonly status: number | undefined;
  readonly headers: Headers | undefined;
  readonly error: ApiError | undefined;
}

export interface Connection {
  readonly baseUrl: string;
  /** Called after every request, whatever its result. */
  readonly finished?: (call: FinishedCall) => void;
  readonly fetch?: typeof fetch;
  /** The last request got no answer in time. */
  readonly isSilent?: boolean;
}

/** How long the server may fall silent in the middle of an answer. */
const LONGEST_SILENCE = 45_000;

/** Sends a request once, and takes the answer if it is a success. Throws an `ApiError` otherwise. */
export async function exchange<Taken>(
  {
    method = 'GET',
    path,
    query,
    body,
    signal,
    timeout,
  }: Omit<ApiRequest, 'read' | 'timeout'> & { timeout: number },
  headers: Headers,
  { baseUrl, finished, fetch: transport = fetch, isSilent }: Connection,
  take: (answer: Response, silence: number) => Promise<Taken>,
): Promise<Taken> {
  const server = normaliseBaseUrl(baseUrl);
  const address = server + path + queryText(query);
  const started = performance.now();
  const patience = new AbortController();
  const timer = setTimeout(() => patience.abort(), timeout);
  let answer: Response | undefined;
  let error: ApiError | undefined;
  const ends = signal ? AbortSignal.any([signal, patience.signal]) : patience.signal;
  try {
    // Before a request, browsers ask whether the server takes any from this page. They go on waiting for that after the request
    // was given up, and six such waits keep everything else from the server, also once the line is back. This needs no asking.
    if (isSilent)
      await transport(`${server}/`, { method: 'HEAD', mode: 'no-cors', cache: 'no-store', signal: ends });
    answer = await transport(address, {
      method,
      headers,
      body: body === undefined || body instanceof FormData ? (body as FormData) : JSON.stringify(body),
      signal: ends,
      // The browser must not keep an unencrypted copy of what the app stores encrypted.
      cache: 'no-store',
    });
    clearTimeout(timer);
    const silence = Math.min(timeout, LONGEST_SILENCE);
    if (isOld(answer, headers)) throw notFromServer();
    if (!answer.ok) throw await ownRefusal(answer, silence);
    return await take(answer, silence);
  } catch (cause) {
    error = cause instanceof ApiError ? cause : failureOf(patience.signal.aborted, signal?.aborted);
    throw error;
  } finally {
    clearTimeout(timer);
    const milliseconds = Math.round(performance.now() - started);
    finished?.({ method, address, milliseconds, status: answer?.status, headers: answer?.headers, error });
  }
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
