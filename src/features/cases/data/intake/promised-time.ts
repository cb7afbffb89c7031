import { addDays, type Day, startOfDay } from '#core/time/day.ts';
import { HOUR } from '#core/time/durations.ts';
import type { Zone } from '#core/time/zone.ts';

/** A device that is promised for a day is ready by 18:00. */
export function promisedTime(day: Day, zone: Zone): number {
  // From the next midnight back: no clock is changed in the evening.
  return startOfDay(addDays(day, 1), zone) - 6 * HOUR;
}
