import { ApiError } from '#core/api/api-error.ts';

const FIRST_MS = 5000;
const LONGEST_MS = 600_000;
const JITTER = 0.2;

/** How long to wait after so many failures in a row. Where the server names a time, exactly that. */
export function pauseAfterFailures(
  failures: number,
  error: unknown,
  random: () => number = Math.random,
): number {
  if (error instanceof ApiError && error.kind === 'rateLimited' && error.retryAfter !== undefined)
    return error.retryAfter;
  const base = Math.min(FIRST_MS * 2 ** (failures - 1), LONGEST_MS);
  return Math.round(base * (1 - JITTER + random() * 2 * JITTER));
}
