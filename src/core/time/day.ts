import { DAY } from '#core/time/durations.ts';
import type { Zone } from './zone.ts';
import { zonedParts } from './zoned-parts.ts';

/** A calendar day, such as `2026-03-31`. Days compare as texts. */
export type Day = string;

/** The day that an instant falls on in a zone. */
export function dayOf(instant: number, zone?: Zone): Day {
  const { year, month, day } = zonedParts(instant, zone);
  return `${year.padStart(4, '0')}-${month}-${day}`;
}

/** `addDays('2026-03-03', -6)` is `2026-02-25`. */
export function addDays(day: Day, count: number): Day {
  return new Date(Date.parse(day) + count * DAY).toISOString().slice(0, 10);
}

/** How many days later `end` is: `daysBetween('2026-02-25', '2026-03-03')` is 6. */
export function daysBetween(start: Day, end: Day): number {
  return (Date.parse(end) - Date.parse(start)) / DAY;
}

/** The start of a day in a time zone: midnight, or the first moment after it where the clock change skips midnight. */
export function startOfDay(day: Day, zone?: Zone): number {
  const midnight = Date.parse(day);
  const offsets = [midnight - DAY, midnight + DAY].map((instant) => offsetAt(instant, zone));
  const starts = offsets.map((offset) => midnight - offset).sort((a, b) => a - b);
  return starts.find((start) => dayOf(start, zone) === day) ?? midnight;
}

/** When the clocks of a time zone show this time on that day: `instantAt('2026-03-31', '18:30')`. */
export function instantAt(day: Day, time: string, zone?: Zone): number {
  const shown = Date.parse(`${day}T${time}Z`);
  return shown - offsetAt(shown - offsetAt(shown, zone), zone);
}

/** How far the clocks of a time zone are ahead of universal time. */
export function offsetAt(instant: number, zone?: Zone): number {
  const { year, month, day, hour, minute } = zonedParts(instant, zone);
  const shown = Date.UTC(Number(year), Number(month) - 1, Number(day), Number(hour), Number(minute));
  return shown - Math.floor(instant / 60_000) * 60_000;
}
