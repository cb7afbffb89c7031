/*
 * Checks how presets turn into day ranges, how these follow the clock, and which instants bound
 * them. No zone is passed, so the default one decides what today is.
 */
import { describe, expect, it } from 'vitest';
import { DAY } from '#core/time/durations.ts';
import { customPeriod, periodBounds, periodOf, refreshPeriod } from './period.ts';

const at = (time: string) => Date.parse(time);

describe('periods', () => {
  const now = at('2025-03-02T23:30:00Z'); // the 3rd in Algiers

  // Today counts as one of the days: `last7` goes back six, from 3 March to 25 February.
  it.each([
    ['today', '2025-03-03'],
    ['last7', '2025-02-25'],
    ['last30', '2025-02-02'],
    ['last90', '2024-12-04'],
    ['thisMonth', '2025-03-01'],
  ] as const)('%s begins on %s and ends today', (preset, from) => {
    expect(periodOf(preset, now)).toMatchObject({ from, to: '2025-03-03' });
  });

  it('move on with the clock, but not when their days were picked', () => {
    const nextDay = now + DAY;
    expect(refreshPeriod(periodOf('today', now), nextDay).to).toBe('2025-03-04');
    // Picked in reverse order, to show that the earlier day becomes `from`.
    const picked = customPeriod('2025-02-10', '2025-02-01');
    expect(picked).toMatchObject({ from: '2025-02-01', to: '2025-02-10' });
    expect(refreshPeriod(picked, nextDay)).toEqual(picked);
  });

  it('hold their last day to its end', () => {
    const { start, end } = periodBounds(periodOf('today', now));
    // `end` is midnight of the 4th in Algiers, 23:00 UTC on the 3rd, and no longer belongs to the
    // period.
    expect([start, end]).toEqual([at('2025-03-02T23:00:00Z'), at('2025-03-03T23:00:00Z')]);
  });
});
