import type { ApiErrorBody, ApiErrorKind } from './api-error.ts';

/** How long the server asks to wait, in milliseconds, if the answer says so and it is plausible for this kind of error. */
export function retryAfterOf(kind: ApiErrorKind, body: ApiErrorBody, headers: Headers): number | undefined {
  const header = headers.get('retry-after')?.trim();
  const inBody = Number.isInteger(body.meta.retry_after) ? Number(body.meta.retry_after) * 1000 : undefined;
  const inHeader = header && /^\d+$/.test(header) ? Number(header) * 1000 : undefined;
  if (body.code === 'idempotency_in_progress') return inBody ?? inHeader;
  if (kind !== 'server' && kind !== 'rateLimited') return undefined;
  return inHeader ?? untilDate(header) ?? inBody;
}

function untilDate(header: string | undefined): number | undefined {
  const date = header ? Date.parse(header) : Number.NaN;
  return Number.isNaN(date) ? undefined : Math.max(0, date - Date.now());
}
