import { syncedTableNamed } from '#core/db/schema.ts';
import { DAY } from '#core/time/durations.ts';
import { instant, sharedColumns, type WireRow } from './wire.ts';

/** A smaller difference can come from slow messages. A larger one means that the clock is wrong, or was set. */
export const WRONG_CLOCK_MS = 10_000;

/** What a device finds out about its own clock when the server tells the time. */
export interface ClockChange {
  /** How far the clock is behind, in milliseconds. */
  readonly behind: number;
  /** When the server last told the time before this: up to then the clock had been corrected. */
  readonly since: number | undefined;
  readonly now: number;
}

/**
 * How much to add to the time of an operation that the device dated by a wrong clock. It is nothing where the operation was
 * made before the clock was changed. No operation ends up in the future.
 */
export function correctionOf(madeAt: number, { behind, since = 0, now }: ClockChange): number {
  const right = madeAt + behind;
  const isImpossible = right < since - WRONG_CLOCK_MS || right > now + WRONG_CLOCK_MS;
  return isImpossible && madeAt <= now ? 0 : Math.min(right, now) - madeAt;
}

/**
 * The values of a change with every time in them corrected. A day that somebody chose, such as the one on which a repair is
 * promised, moves by whole days and keeps its hour.
 */
export function inRightTime(entity: string, changes: WireRow, correction: number): WireRow {
  const table = syncedTableNamed(entity);
  if (!table || correction === 0) return changes;
  const wholeDays = Math.round(correction / DAY) * DAY;
  const corrected = { ...changes };
  for (const [name, { kind, isChosen = false }] of sharedColumns(table)) {
    const value = changes[name];
    if (typeof value !== 'string') continue;
    if (kind === 'date') corrected[name] = later(`${value}T00:00Z`, wholeDays)?.slice(0, 10) ?? value;
    if (kind === 'timestamp') corrected[name] = later(value, isChosen ? wholeDays : correction) ?? value;
  }
  return corrected;
}

function later(time: string, by: number): string | undefined {
  const known = instant(time);
  return known === undefined ? undefined : new Date(known + by).toISOString();
}
