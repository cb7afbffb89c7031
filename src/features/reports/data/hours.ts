import { HOUR } from '#core/time/durations.ts';

/** Milliseconds as hours, to a tenth. */
export function hoursOf(length: number): number {
  return Math.round((10 * length) / HOUR) / 10;
}
