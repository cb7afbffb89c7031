/*
 * Checks how percentages are read into basis points, applied and written.
 */
import { describe, expect, it } from 'vitest';
import { formatPercent, parsePercent, percentOf } from './percent.ts';

describe('percentages', () => {
  it.each([
    ['12,5', 1_250],
    ['12.125', 1_213],
    ['\u206619 %\u2069', 1_900],
    ['٥٫٥', 550],
    ['', undefined],
    ['-1', 'invalid'],
    ['1e2', 'invalid'],
  ])('reads %j as %s basis points', (text, basisPoints) => {
    // `12.125` is 1212.5 basis points and rounds up; `1e2` fails the pattern, though Number would
    // take it.
    expect(parsePercent(text)).toBe(basisPoints);
  });

  it('takes its share of an amount and is written in the language', () => {
    // 999 × 1000 / 10,000 is 99.9, rounded to 100.
    expect(percentOf(999, 1_000)).toBe(100);
    expect(formatPercent(1_250, 'fr', { bare: true })).toBe('12,5 %');
    expect(formatPercent(1_250, 'en', { bare: true })).toBe('12.5%');
  });
});
