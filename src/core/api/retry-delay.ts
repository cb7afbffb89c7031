import type { ApiError } from './api-error.ts';

const delays = [1000, 3000];
const longestWait = 10_000;

/** How long to wait before sending the same request again; undefined if that would not help. */
export function retryDelay(error: ApiError, attempt: number): number | undefined {
  const usual = delays[attempt];
  if (usual === undefined || !passes(error)) return undefined;
  const delay = error.retryAfter ?? usual;
  return delay > longestWait ? undefined : delay;
}

/** Whether the cause may be gone in a moment. */
function passes({ kind, code, status = 0 }: ApiError): boolean {
  if (kind === 'network' || kind === 'timeout') return true;
  if (kind === 'server') return [502, 503, 504].includes(status);
  return kind === 'conflict' && code === 'idempotency_in_progress';
}
