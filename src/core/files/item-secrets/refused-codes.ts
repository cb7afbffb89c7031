import { sql } from '#core/db/sql.ts';

/** Why the server refuses an unlock code for good, as it is stored with the waiting code. */
export type Refusal = 'forbidden' | 'invalid';

const refusals: readonly (string | null)[] = ['forbidden', 'invalid'] satisfies Refusal[];

/** Whether the server refuses the code for good, so that somebody has to type it again. */
export function isRefused(lastError: string | null): boolean {
  return refusals.includes(lastError);
}

/** Selects the codes that are still on their way. */
export const stillWaiting = sql`coalesce(last_error, '') NOT IN ${refusals}`;
