import { addDays, type Day, startOfDay } from '#core/time/day.ts';
import { HOUR } from '#core/time/durations.ts';
import type { Zone } from '#core/time/zone.ts';

/** The moment at which a device that is promised for a day is due: 18:00 in the shop's time zone. */
export function promisedTime(day: Day, zone: Zone): number {
  // Counted back from the next midnight: clocks never change in the evening.
  return startOfDay(addDays(day, 1), zone) - 6 * HOUR;
}
