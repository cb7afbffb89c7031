import { isJsonObject, type JsonObject } from '#core/data/json.ts';
import { objectOf } from '#core/data/json-values.ts';
import type { ErrorKey } from '#core/l10n/error-texts.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import type { Text } from '#core/l10n/text.ts';
import { retryAfterOf } from './retry-after.ts';

export type ApiErrorKind =
  | 'network'
  | 'timeout'
  | 'cancelled'
  | 'validation'
  | 'updateRequired'
  | 'unauthenticated'
  | 'forbidden'
  | 'notFound'
  | 'conflict'
  | 'rateLimited'
  | 'server'
  | 'client';

interface FieldError {
  readonly message: string;
  readonly code?: string;
}

/** The server's explanation of a refusal. */
export interface ApiErrorBody {
  readonly code: string;
  readonly title?: string;
  readonly detail?: string;
  readonly errors: Readonly<Record<string, readonly FieldError[]>>;
  readonly meta: JsonObject;
  readonly extras: JsonObject;
}

/** Every failure of a call to the server. `useErrorText()` puts it into words. */
export class ApiError extends ExplainedError {
  override name = 'ApiError';
  readonly kind: ApiErrorKind;
  readonly code: string;
  /** Undefined if no answer came. */
  readonly status?: number;
  declare readonly body?: ApiErrorBody;
  /** How long the server asks to wait, in milliseconds. */
  readonly retryAfter?: number;

  constructor(
    kind: ApiErrorKind,
    code: string,
    answer: Partial<Pick<ApiError, 'status' | 'body' | 'retryAfter'>> = {},
    words: Text | undefined = undefined,
  ) {
    super(`ApiError(${code}, status: ${answer.status ?? null})`, words ?? keysByKind[kind]);
    this.kind = kind;
    this.code = code;
    Object.assign(this, answer);
  }
}

/** Whether no answer came at all, so that the next request would probably fail too. */
export function isOutOfReach(error: unknown): boolean {
  return error instanceof ApiError && (error.kind === 'network' || error.kind === 'timeout');
}

/** Whether the server has certainly not done what was asked. */
export function isRefusal(error: unknown): boolean {
  if (!(error instanceof ApiError) || error.code === 'idempotency_in_progress') return false;
  return error.status !== undefined && error.status < 500;
}

/** Gives `undefined` for what the server may not know, or no more: `api.getSnapshot(id).catch(nothingIfUnknown)`. */
export function nothingIfUnknown(error: unknown): undefined {
  if (!(error instanceof ApiError) || error.kind !== 'notFound') throw error;
}

const keysByKind: Record<ApiErrorKind, ErrorKey> = {
  network: 'errors.network',
  timeout: 'errors.client.timeout',
  cancelled: 'errors.generic',
  validation: 'errors.client.validation_failed',
  updateRequired: 'errors.client.update_required',
  unauthenticated: 'errors.unauthenticated',
  forbidden: 'errors.forbidden',
  notFound: 'errors.not_found',
  conflict: 'errors.conflict',
  rateLimited: 'errors.too_many_requests',
  server: 'errors.server',
  client: 'errors.generic',
};

/** Somebody else has answered in the server's place, which counts as no answer. */
export const notFromServer = () => new ApiError('network', 'not_from_server');

/**
 * The error for a refusal. The server gives each of its own a code. `wordsFor` gives the text for a code, where it has one that
 * says more than the kind of error.
 */
export function errorOfAnswer(
  status: number,
  headers: Headers,
  text: string,
  wordsFor?: (code: string) => Text | undefined,
): ApiError {
  const body = parseErrorBody(text);
  if (!body) return notFromServer();
  const kind = kindOf(status, body);
  const retryAfter = retryAfterOf(kind, body, headers);
  const answer = { status, body, retryAfter };
  return new ApiError(kind, body.code, answer, wordsFor?.(body.code));
}

function kindOf(status: number, { code, errors }: ApiErrorBody): ApiErrorKind {
  if (code === 'validation_failed' || (status === 422 && Object.keys(errors).length > 0)) return 'validation';
  if (code === 'app_update_required' || code === 'app_version_unsupported' || status === 426)
    return 'updateRequired';
  if (status >= 500) return 'server';
  return kindsByStatus[status] ?? 'client';
}

const kindsByStatus: Partial<Record<number, ApiErrorKind>> = {
  401: 'unauthenticated',
  403: 'forbidden',
  404: 'notFound',
  409: 'conflict',
  412: 'conflict',
  429: 'rateLimited',
};

const knownFields = ['type', 'title', 'status', 'detail', 'code', 'errors', 'instance', 'request_id', 'meta'];

function parseErrorBody(text: string): ApiErrorBody | undefined {
  let body: unknown;
  try {
    body = JSON.parse(text);
  } catch {
    return undefined;
  }
  if (!isJsonObject(body) || typeof body.code !== 'string' || !body.code) return undefined;
  return {
    code: body.code,
    ...(typeof body.title === 'string' && { title: body.title }),
    ...(typeof body.detail === 'string' && { detail: body.detail }),
    errors: isJsonObject(body.errors) ? fieldErrorsOf(body.errors) : {},
    meta: objectOf(body.meta),
    extras: Object.fromEntries(Object.entries(body).filter(([key]) => !knownFields.includes(key))),
  };
}

function fieldErrorsOf(errors: JsonObject): ApiErrorBody['errors'] {
  const read = (error: unknown): FieldError[] => {
    if (typeof error === 'string') return [{ message: error }];
    if (!isJsonObject(error)) return [];
    return [
      { message: String(error.message ?? ''), ...(typeof error.code === 'string' && { code: error.code }) },
    ];
  };
  return Object.fromEntries(
    Object.entries(errors).map(([field, list]) => [field, [list].flat().flatMap(read)]),
  );
}
