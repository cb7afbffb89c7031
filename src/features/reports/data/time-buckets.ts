import { addDays, type Day, dayOf, startOfDay } from '#core/time/day.ts';
import type { Period } from '#core/time/period.ts';

export type Grain = 'day' | 'week' | 'month';

/** The days, weeks or months of a period. Each is identified by its first day. */
export interface TimeBuckets {
  /** All buckets of the period, in order. */
  readonly keys: readonly Day[];
  /** The bucket for a moment within the period. */
  keyOf(instant: number): Day;
}

/**
 * Divides a period for a chart. Weeks begin on Saturday.
 *
 *     const days = timeBuckets(period, 'day');
 *     const sums = new Map(days.keys.map((day) => [day, 0]));
 */
export function timeBuckets({ from, to, zone }: Period, grain: Grain): TimeBuckets {
  const keys: Day[] = [];
  for (let first = firstDayOf(from, grain); first <= to; first = next(first, grain)) keys.push(first);
  const starts = keys.map((key) => startOfDay(key, zone));
  return {
    keys,
    keyOf(instant) {
      const index = starts.findLastIndex((start) => start <= instant);
      return keys[index] ?? firstDayOf(dayOf(instant, zone), grain);
    },
  };
}

function firstDayOf(day: Day, grain: Grain): Day {
  if (grain === 'day') return day;
  if (grain === 'month') return `${day.slice(0, 8)}01`;
  const sinceSaturday = (new Date(day).getUTCDay() + 1) % 7;
  return addDays(day, -sinceSaturday);
}

function next(first: Day, grain: Grain): Day {
  if (grain === 'month') return firstDayOf(addDays(first, 31), 'month');
  return addDays(first, grain === 'week' ? 7 : 1);
}
