import { HOUR } from '#core/time/durations.ts';

/** Converts milliseconds to hours with one decimal. */
export function hoursOf(length: number): number {
  return Math.round((10 * length) / HOUR) / 10;
}
