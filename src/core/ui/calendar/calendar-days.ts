import type { Language } from '#core/l10n/text.ts';
import { addDays, type Day } from '#core/time/day.ts';

/** The first day of the week. Sunday is 0. */
const firstWeekdays: Record<Language, number> = { fr: 1, en: 0, ar: 6 };

/** `ar-DZ` for the month names that are used in Algeria. */
const locales: Record<Language, string> = { fr: 'fr', en: 'en', ar: 'ar-DZ-u-nu-latn' };

/** The days of a month, and the column of the first one. */
export function monthOf(day: Day, language: Language): { days: Day[]; startColumn: number } {
  const first = `${day.slice(0, 8)}01`;
  const count = Number(addDays(addMonths(first, 1), -1).slice(8));
  const weekday = new Date(first).getUTCDay();
  return {
    days: Array.from({ length: count }, (_, index) => addDays(first, index)),
    startColumn: ((weekday - firstWeekdays[language] + 7) % 7) + 1,
  };
}

/** The same day in another month, or that month's last day: `addMonths('2026-01-31', 1)` is `2026-02-28`. */
export function addMonths(day: Day, count: number): Day {
  const [year = 0, month = 0, date = 0] = day.split('-').map(Number);
  const lastDay = new Date(Date.UTC(year, month + count, 0));
  lastDay.setUTCDate(Math.min(date, lastDay.getUTCDate()));
  return lastDay.toISOString().slice(0, 10);
}

export function clampDay(day: Day, min?: Day, max?: Day): Day {
  if (min !== undefined && day < min) return min;
  return max !== undefined && day > max ? max : day;
}

/** Writes days in words: `dayNamer('fr', { month: 'long', year: 'numeric' })('2026-03-18')` is "mars 2026". */
export function dayNamer(language: Language, parts: Intl.DateTimeFormatOptions): (day: Day) => string {
  const formatter = new Intl.DateTimeFormat(locales[language], { ...parts, timeZone: 'UTC' });
  return (day) => formatter.format(Date.parse(day));
}
