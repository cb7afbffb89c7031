/*
 * Checks that buckets cover a period from its first day to its last, even where the first bucket
 * begins before the period, and that moments are sorted into them by the shop's clock.
 */
import { expect, it } from 'vitest';
import { customPeriod } from '#core/time/period.ts';
import { timeBuckets } from './time-buckets.ts';

it.each([
  ['day', '2024-02-28', '2024-03-01', ['2024-02-28', '2024-02-29', '2024-03-01']],
  ['week', '2024-03-03', '2024-03-16', ['2024-03-02', '2024-03-09', '2024-03-16']],
  ['month', '2024-01-15', '2024-03-02', ['2024-01-01', '2024-02-01', '2024-03-01']],
] as const)('cuts a period into each %s that it touches', (grain, from, to, keys) => {
  expect(timeBuckets(customPeriod(from, to), grain).keys).toEqual(keys);
});

it("puts a moment into the shop's day, not that of universal time", () => {
  // At 23:00 UTC it is already Saturday 16 March in the shop, where a new week begins.
  const { keyOf } = timeBuckets(customPeriod('2024-03-09', '2024-03-17'), 'week');
  expect(keyOf(Date.parse('2024-03-15T22:59:59Z'))).toBe('2024-03-09');
  expect(keyOf(Date.parse('2024-03-15T23:00:00Z'))).toBe('2024-03-16');
});
