/*
 * Checks `percentile` between two values, and on a single one, where nothing is left to
 * interpolate.
 */
import { expect, it } from 'vitest';
import { percentile } from './read-status-durations.ts';

it.each([
  [[1, 2, 3, 10], 0.5, 2.5],
  [[1, 2, 3, 10], 0.9, 7.9],
  [[5.25], 0.9, 5.25],
])('finds what a share of %j stays below: %d', (values, share, expected) => {
  expect(percentile(values, share)).toBeCloseTo(expected);
});
