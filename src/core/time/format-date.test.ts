/*
 * Pins the exact text for fixed instants, so a change of zone, order, digits or invisible
 * characters shows up here.
 */
import { describe, expect, it } from 'vitest';
import { formatDate, formatDateTime, formatDay, formatTime } from './format-date.ts';

const bare = { bare: true };
const at = (time: string) => Date.parse(time);

describe('dates', () => {
  it("are those of the shop's zone", () => {
    // 00:30 on the 31st in Algiers and London, but 19:30 on the 30th in New York.
    const lateEvening = at('2025-03-30T23:30:00Z');
    expect(formatDate(lateEvening, 'fr', undefined, bare)).toBe('31/03/2025');
    expect(formatDate(lateEvening, 'fr', 'Europe/London', bare)).toBe('31/03/2025');
    expect(formatDate(lateEvening, 'fr', 'America/New_York', bare)).toBe('30/03/2025');
  });

  it('are written day first, with a clock of 24 hours', () => {
    expect(formatDateTime(at('2025-01-05T08:05:00Z'), 'en', undefined, bare)).toBe('05/01/2025 09:05');
    // Without `bare`, the figure sits between direction isolates and its space does not break; the
    // digits stay Western unless `arabicDigits` is set.
    expect(formatDateTime(at('2025-01-05T20:05:00Z'), 'ar')).toBe('\u206605/01/2025\u00a021:05\u2069');
    expect(formatTime(at('2025-01-04T23:00:00Z'), 'fr', undefined, bare)).toBe('00:00');
    expect(formatDay('2025-01-05', 'ar', { arabicDigits: true, bare: true })).toBe('٠٥/٠١/٢٠٢٥');
  });
});
