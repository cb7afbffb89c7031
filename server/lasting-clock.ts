import { nullable, timestamp } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { Clock } from '#core/time/clock.ts';
import { deviceVisits } from './store/server-tables.ts';

/** The app is younger. A machine whose clock is ahead would date a build wrongly, too. */
const BEFORE_THE_APP = Date.UTC(2026, 0, 1);

/**
 * The time for the server. A computer with an empty battery starts in a year when there was no app yet. Time then goes on from
 * the last sync, until the clock is set. Any other time is believed, also an earlier one than the last, or than that of the shop's
 * founding: somebody has corrected it.
 */
export async function lastingClock(read: Reader, clock: Clock = Date.now): Promise<Clock> {
  const lastSync = { lastAt: nullable(timestamp()) };
  const known = await read.first(sql`SELECT max(synced_at) AS last_at FROM ${deviceVisits}`, lastSync);
  const behind = Math.max(BEFORE_THE_APP, known?.lastAt ?? 0) - clock();
  return () => {
    const shown = clock();
    return shown < BEFORE_THE_APP ? shown + behind : shown;
  };
}
