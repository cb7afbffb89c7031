import { addDays, type Day, dayOf, startOfDay } from './day.ts';
import { defaultZone, type Zone } from './zone.ts';

const periodPresets = ['today', 'last7', 'last30', 'last90', 'thisMonth'] as const;

export type PeriodPreset = (typeof periodPresets)[number];

/** A range of calendar days in a time zone, including the first and the last. */
export interface Period {
  readonly preset: PeriodPreset | 'custom';
  readonly from: Day;
  readonly to: Day;
  readonly zone: Zone;
}

/**
 * A period that ends today.
 *
 *     periodOf('last7', clock()) // today and the six days before
 */
export function periodOf(preset: PeriodPreset, now: number, zone: Zone = defaultZone): Period {
  const today = dayOf(now, zone);
  return { preset, from: firstDay(preset, today), to: today, zone };
}

function firstDay(preset: PeriodPreset, today: Day): Day {
  switch (preset) {
    case 'today':
      return today;
    case 'last7':
      return addDays(today, -6);
    case 'last30':
      return addDays(today, -29);
    case 'last90':
      return addDays(today, -89);
    case 'thisMonth':
      return `${today.slice(0, 8)}01`;
  }
}

/** The period between two picked days, in either order. */
export function customPeriod(one: Day, other: Day, zone: Zone = defaultZone): Period {
  return { preset: 'custom', from: one < other ? one : other, to: one < other ? other : one, zone };
}

/** The same period at a later time: yesterday's "today" becomes today. Picked days stay as they are. */
export function refreshPeriod(period: Period, now: number): Period {
  return period.preset === 'custom' ? period : periodOf(period.preset, now, period.zone);
}

/** The period in milliseconds. `end` is the first moment after it. */
export function periodBounds({ from, to, zone }: Period): { start: number; end: number } {
  return { start: startOfDay(from, zone), end: startOfDay(addDays(to, 1), zone) };
}
