import type { Day } from '#core/time/day.ts';

export interface DayRange {
  readonly from: Day;
  readonly to: Day;
  /** The first day was picked, the last one is still to come. */
  readonly open?: boolean;
}

/** The first day that is picked begins a range, the next one ends it, in whichever order. */
export function pickInRange(range: DayRange, day: Day): DayRange {
  if (!range.open) return { from: day, to: day, open: true };
  return day < range.from ? { from: day, to: range.from } : { from: range.from, to: day };
}
