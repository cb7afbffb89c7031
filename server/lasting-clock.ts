import { nullable, timestamp } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { users } from '#core/db/tables/users.ts';
import type { Clock } from '#core/time/clock.ts';
import { deviceVisits } from './store/server-tables.ts';

/**
 * The time for the server. A computer with an empty battery starts in a year when there was no shop yet. Time then goes on from
 * the last sync, until the clock is set. Any other time is believed, also an earlier one than the last: somebody has corrected it.
 */
export async function lastingClock(read: Reader, clock: Clock = Date.now): Promise<Clock> {
  const known = await read.first(
    sql`SELECT (SELECT min(created_at) FROM ${users}) AS begun_at, (SELECT max(synced_at) FROM ${deviceVisits}) AS last_at`,
    { begunAt: nullable(timestamp()), lastAt: nullable(timestamp()) },
  );
  const begunAt = known?.begunAt ?? 0;
  const behind = Math.max(begunAt, known?.lastAt ?? 0) - clock();
  return () => {
    const shown = clock();
    return shown < begunAt ? shown + behind : shown;
  };
}
