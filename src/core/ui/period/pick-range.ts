import type { Day } from '#core/time/day.ts';

export interface DayRange {
  readonly from: Day;
  readonly to: Day;
  /** Only the first day has been picked. */
  readonly open?: boolean;
}

/** The first picked day starts a range and the next one ends it, in either order. */
export function pickInRange(range: DayRange, day: Day): DayRange {
  if (!range.open) return { from: day, to: day, open: true };
  return day < range.from ? { from: day, to: range.from } : { from: range.from, to: day };
}
