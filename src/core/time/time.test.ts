/*
 * Checks how instants, calendar days and named periods turn into one another in the shop's time
 * zone. Most cases pick instants close to midnight, where the UTC date and the local date differ,
 * so a calculation that ignored the zone would be a day off. The expected values rest on Algiers
 * being an hour ahead of UTC all year. Nothing is shared but constants and small helpers, so the
 * tests can run in any order.
 */
import { describe, expect, it } from 'vitest';
import { addDays, dayOf, startOfDay } from './day.ts';
import { formatDate, formatDateTime, formatDay, formatTime } from './format-date.ts';
import { customPeriod, periodBounds, periodOf, refreshPeriod } from './period.ts';
import { zoneOf } from './zone.ts';

const bare = { bare: true };
const at = (time: string) => Date.parse(time);

describe('dates', () => {
  it("are those of the shop's zone", () => {
    // In Algiers this is 00:30 on the 31st. London has just gone over to summer time and agrees,
    // while in New York it is still 19:30 on the 30th.
    const lateEvening = at('2025-03-30T23:30:00Z');
    expect(formatDate(lateEvening, 'fr', undefined, bare)).toBe('31/03/2025');
    expect(formatDate(lateEvening, 'fr', 'Europe/London', bare)).toBe('31/03/2025');
    expect(formatDate(lateEvening, 'fr', 'America/New_York', bare)).toBe('30/03/2025');
  });

  it('are written day first, with a clock of 24 hours', () => {
    expect(formatDateTime(at('2025-01-05T08:05:00Z'), 'en', undefined, bare)).toBe('05/01/2025 09:05');
    // Without `bare`, the text comes between U+2066 and U+2069, which keep its left-to-right order
    // inside Arabic text.
    expect(formatDateTime(at('2025-01-05T20:05:00Z'), 'ar')).toBe('\u206605/01/2025 21:05\u2069');
    // Midnight has to be 00:00, not 24:00.
    expect(formatTime(at('2025-01-04T23:00:00Z'), 'fr', undefined, bare)).toBe('00:00');
    expect(formatDay('2025-01-05', 'ar', { arabicDigits: true, bare: true })).toBe('٠٥/٠١/٢٠٢٥');
  });
});

describe('days', () => {
  it('are counted by the calendar', () => {
    // Six days back from 3 March crosses 29 February in 2024, but not in 2025, hence the 26th and
    // the 25th.
    expect(addDays('2024-03-03', -6)).toBe('2024-02-26');
    expect(addDays('2025-03-03', -6)).toBe('2025-02-25');
    expect(addDays('2025-12-31', 1)).toBe('2026-01-01');
  });

  // Cairo's clocks skip the midnight that begins 25 April 2025, and show the last hour of 30 October twice.
  it.each([
    ['2025-01-05', 'Africa/Algiers', '2025-01-04T23:00:00Z'],
    ['2025-07-05', 'America/New_York', '2025-07-05T04:00:00Z'],
    ['2025-04-25', 'Africa/Cairo', '2025-04-24T22:00:00Z'],
    ['2025-10-31', 'Africa/Cairo', '2025-10-30T22:00:00Z'],
    ['2025-03-30', 'Europe/Paris', '2025-03-29T23:00:00Z'],
    ['2025-01-05', 'Asia/Kolkata', '2025-01-04T18:30:00Z'],
  ])('%s begins in %s at %s', (day, zone, instant) => {
    expect(new Date(startOfDay(day, zone))).toEqual(new Date(instant));
    // A millisecond earlier must still be the day before. This proves that the start is the very
    // first instant of the day, even where midnight is skipped.
    expect(dayOf(startOfDay(day, zone) - 1, zone)).toBe(addDays(day, -1));
  });
});

describe('periods', () => {
  const now = at('2025-03-02T23:30:00Z'); // the 3rd in Algiers

  it.each([
    ['today', '2025-03-03'],
    ['last7', '2025-02-25'],
    ['last30', '2025-02-02'],
    ['last90', '2024-12-04'],
    ['thisMonth', '2025-03-01'],
  ] as const)('%s begins on %s and ends today', (preset, from) => {
    // Both ends count: `last7` is four days of February and three of March.
    expect(periodOf(preset, now)).toMatchObject({ from, to: '2025-03-03' });
  });

  it('move on with the clock, but not when their days were picked', () => {
    // Algiers never changes its clocks in 2025, so 24 hours later is 00:30 on the 4th.
    const nextDay = now + 24 * 60 * 60 * 1000;
    expect(refreshPeriod(periodOf('today', now), nextDay).to).toBe('2025-03-04');
    // The days are given in the wrong order, and come back sorted.
    const picked = customPeriod('2025-02-10', '2025-02-01');
    expect(picked).toMatchObject({ from: '2025-02-01', to: '2025-02-10' });
    expect(refreshPeriod(picked, nextDay)).toEqual(picked);
  });

  it('hold their last day to its end', () => {
    const { start, end } = periodBounds(periodOf('today', now));
    // The end is the midnight that begins the 4th, 24 hours after the start.
    expect([start, end]).toEqual([at('2025-03-02T23:00:00Z'), at('2025-03-03T23:00:00Z')]);
  });
});

it('falls back to Algiers for a zone that the device does not know', () => {
  // `map` also passes an index and the array, which `zoneOf` ignores. For the unknown name `Intl`
  // throws, and the `catch` answers with Algiers.
  expect(['Europe/Paris', 'Mars/Olympus', '', undefined].map(zoneOf)).toEqual([
    'Europe/Paris',
    'Africa/Algiers',
    'Africa/Algiers',
    'Africa/Algiers',
  ]);
});
