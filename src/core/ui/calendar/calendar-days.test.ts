/*
 * Checks that moving by months falls back to the last day of a shorter month and crosses years
 * both ways, and that a month's first column and name follow the language.
 */
import { expect, it } from 'vitest';
import { addMonths, dayNamer, monthOf } from './calendar-days.ts';

it.each([
  ['2026-01-31', 1, '2026-02-28'],
  ['2024-02-29', -12, '2023-02-28'],
  ['2026-12-15', 1, '2027-01-15'],
  ['2026-01-15', -1, '2025-12-15'],
])('%s moved by %d months is %s', (day, count, moved) => {
  expect(addMonths(day, count)).toBe(moved);
});

// 1 March 2026 is a Sunday.
it.each([
  ['fr', 7, 'mars 2026'],
  ['en', 1, 'March 2026'],
  ['ar', 2, 'مارس 2026'],
] as const)("lays out a month in weeks as '%s' does", (language, startColumn, name) => {
  // Any day of the month will do, not just the first.
  const month = monthOf('2026-03-18', language);
  expect(month.startColumn).toBe(startColumn);
  expect([month.days[0], month.days.at(-1)]).toEqual(['2026-03-01', '2026-03-31']);
  expect(dayNamer(language, { month: 'long', year: 'numeric' })('2026-03-18')).toBe(name);
});
