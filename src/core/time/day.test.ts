/*
 * Checks day arithmetic on calendar texts, then the start of a day in several zones against fixed
 * UTC instants, clock changes included.
 */
import { describe, expect, it } from 'vitest';
import { addDays, dayOf, startOfDay } from './day.ts';

describe('days', () => {
  it('are counted by the calendar', () => {
    expect(addDays('2024-03-03', -6)).toBe('2024-02-26');
    // 2025 has no 29 February, so the same six days back end one date earlier than in 2024.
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
    // One millisecond earlier must still be the day before, which proves the first moment of the
    // day was found.
    expect(dayOf(startOfDay(day, zone) - 1, zone)).toBe(addDays(day, -1));
  });
});
