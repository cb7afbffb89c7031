import { dayOf, daysBetween } from './day.ts';
import type { Zone } from './zone.ts';

/** For how many days something has waited by the calendar: what was ready last evening has waited for one this morning. */
export function calendarDaysSince(instant: number, now: number, zone: Zone): number {
  return Math.max(0, daysBetween(dayOf(instant, zone), dayOf(now, zone)));
}
